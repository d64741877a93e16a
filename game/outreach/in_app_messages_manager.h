#pragma once

#include "engine/objects/component.h"
#include "game/outreach/in_app_message_data.h"

class Sprite;

// Picks at most one of the backend's messages in a run, and fetches its picture. The InAppMessagePopUp shows it.
class InAppMessagesManager : public SingletonComponent<InAppMessagesManager> {
public:
    static constexpr float PictureDeadline = 10;  // seconds: the start waits for it

    std::vector<std::string> purchaseSongEndMessages;
    int messageListCount = 0;  // of the last list read
    bool isLoaded = false;     // the choice of this run is made

    void LoadMessages(bool isForced);  // needs a connection; without one the next call tries again
    void RefreshMessages();            // study mode was switched on, to which two kinds of message don't apply
    void Consume();                    // the player has seen the chosen one

    bool IsLoading() const { return m_Selection.IsRunning(); }
    bool IsReadyToShow() const { return m_IsReadyToShow; }
    const InAppMessageData& MessageData() const { return m_MessageData; }
    const Asset<Sprite>& MessagePicture() const { return m_MessagePicture; }  // may be none
    int CustomSongId() const { return m_CustomSongId; }                       // of a message about a song pack
    std::string GetPurchaseSongEndMessage() const;

private:
    // A message that doesn't apply is either used up, or kept for another run.
    enum class EVerdict { Qualifies, Consumed, Kept };

    Routine Select();
    Routine FetchPicture();
    const InAppMessageData* Choose(const std::vector<InAppMessageData>& messages);
    EVerdict Judge(const InAppMessageData& message, bool isLastOne);
    bool FindSongPack(const std::vector<int>& packs, int wanted);

    InAppMessageData m_MessageData;
    Asset<Sprite> m_MessagePicture;
    RoutineHandle m_Selection;
    int m_CustomSongId = 0;
    bool m_IsReadyToShow = false;
};
