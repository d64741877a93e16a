#pragma once

#include "engine/objects/component.h"

class Text;

// A scene's own overlay, which is only shown or hidden.
class LoadingFader : public SingletonComponent<LoadingFader> {
public:
    void Show() { Owner().SetActive(true); }
    void Hide() { Owner().SetActive(false); }

protected:
    void OnStart() override { Hide(); }
};

// Blocks the screen while the player waits for the backend. It lies on the shared canvas of its name.
class FrontLoadingFader : public SingletonComponent<FrontLoadingFader> {
public:
    Ref<Text> textMessage;

    void Show(std::string_view message = {});
    void Hide();
};
