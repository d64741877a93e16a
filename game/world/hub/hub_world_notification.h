#pragma once

#include "engine/objects/component.h"
#include "game/types/music_types.h"

class Text;

struct WorldNotification {
    EWorldType worldType = EWorldType::MaxCount;  // none: that of its song pack
    std::string notification;                     // the title, a line break, the description
    int validUntilSongPurchase = 0;               // a song pack; 0 is valid for ever
};

// The bubble beside the island in front, which recommends a song. That of the tutorial's song has a button to start it.
class HubWorldNotification : public SingletonComponent<HubWorldNotification> {
public:
    std::vector<WorldNotification> notifications;  // of a world's, the first that is still valid shows
    Ref<Object> bubble;
    Ref<Text> textTitle, textDescription;
    Ref<Object> buttonGoToSong, pictureWithoutButton;

    static void ShowAgain();  // where another screen gives the hub back
    void Activate();          // it is silent until then
    void CheckNotification(EWorldType worldType);
    void OnSelect();

private:
    const WorldNotification* FindNotification(EWorldType worldType) const;

    int m_SelectedSongId = 0;
    bool m_IsActivated = false;
};
