#include "game/backend/data/server_email_list_manager.h"

#include "engine/data/files.h"
#include "game/core/startup/loading_step.h"

COMPONENT(ServerEmailListManager, ServerDatabaseActionManager, filterOutText, developerPathEmailList, developerFileName,
          isCreateEmailList)

namespace {
void ExportIfAsked() {
    if (ServerEmailListManager::Instance()->isCreateEmailList) ServerEmailListManager::Instance()->CreateEmailList();
}

const LoadingStepRow exportList({.state = ELoadingState::DatabaseDevTools, .start = ExportIfAsked, .isBusy = [] {
                                     return ServerEmailListManager::Instance()->IsOccupied();
                                 }});
}  // namespace

Routine ServerEmailListManager::CreateEmailList() {
    using enum EDatabasePathType;
    const RaisedFlag occupied(m_IsOccupied);
    Init();
    m_ListEmails.clear();
    for (const auto provider : {UserEmailsApple, UserEmailsFacebook, UserEmailsGoogle, UserEmailsCustom})
        co_await Fetch(provider);

    std::string list;
    for (const std::string& address : m_ListEmails) list += Join(list.empty() ? "" : ",", address);
    Files::Write(developerPathEmailList + developerFileName, list);
    Log::Info("DeveloperWriteEmailListFile: ", m_ListEmails.size());
}

Routine ServerEmailListManager::Fetch(EDatabasePathType provider) {
    OnReadDatabase(GetExtraDatabaseReference(provider));
    co_await WhileBusy();
    if (!ReturnBoolean()) co_return;
    for (const auto [userId, record] : m_ExtraDataSnapshot.Root()) {
        const std::string address(record["email"].Text());
        const auto isInAddress = [&](const std::string& filter) { return address.find(filter) != address.npos; };
        if (!address.empty() && std::ranges::none_of(filterOutText, isInAddress)) m_ListEmails.insert(address);
    }
}
