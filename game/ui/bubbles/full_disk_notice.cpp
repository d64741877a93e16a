/*
 * Shows a card while saving is stuck, and repeats it after a pause for as long as that lasts.
 */
#include "game/ui/bubbles/full_disk_notice.h"

#include "game/core/save/save_store.h"
#include "game/ui/behaviours/linear_transform.h"

COMPONENT(FullDiskNotice, Component, card, reminderSeconds, OnClose)

void FullDiskNotice::OnCreate() {
    SaveStore::OnStuck().Add(this, [this] {
        // One routine at a time: a report during the pause starts no second one, as the loop asks
        // again after it.
        if (!m_Warning.IsRunning()) m_Warning = Warn();
    });
}

Routine FullDiskNotice::Warn() {
    while (SaveStore::IsStuck()) {
        m_IsClosed = false;
        card->Owner().SetActive(true);
        card->MoveToEndPoint();
        while (!m_IsClosed && SaveStore::IsStuck()) co_await Frame();
        card->MoveToStartPoint();
        while (card->IsActive()) co_await Frame();
        card->Owner().SetActive(false);
        co_await RealSeconds(reminderSeconds);
    }
}
