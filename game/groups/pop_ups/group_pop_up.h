#pragma once

#include "game/ui/popups/pop_up_controller.h"

enum class EGroupResult;

// What the pop-ups over the study groups' screen share.
class GroupPopUp : public PopUpController {
public:
    static void ForceCloseAll();  // every one that shows
    // Says in plain words why a job of the groups' manager has not worked; `failed` is for a line that didn't answer.
    static void ShowFailure(EGroupResult result, const std::string& failed = "");

    // Covers the screen with the connecting overlay for as long as it lives, also if its routine is stopped.
    struct [[nodiscard]] Waiting {
        explicit Waiting(bool isLoadingIcon = true);
        Waiting(const Waiting&) = delete;
        ~Waiting();
    };

protected:
    // Tells why a job hasn't worked. The pop-up stays for another try, unless its group is gone.
    void OnFailure(EGroupResult result);
};
