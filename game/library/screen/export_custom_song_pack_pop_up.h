#pragma once

#include "game/ui/popups/pop_up_controller.h"

class ExportForm;
class ServerDatabaseActionManager;

// An administrator's tool: puts an own song on the backend, as a song pack or as a template.
class ExportCustomSongPackPopUp : public SingletonComponent<ExportCustomSongPackPopUp, PopUpController> {
public:
    Asset<Template> form;  // made when it is first shown
    Ref<Object> parentForm;

    void ShowPopUp(const std::string& songId);
    static void TellOfRefusal(const ServerDatabaseActionManager& manager);  // why its last write has not worked

private:
    Ref<ExportForm> m_Form;
};
