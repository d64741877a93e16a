#include "tests/driver/screen_check.h"

#include <gtest/gtest.h>

#include "engine/data/content.h"
#include "engine/device/screen.h"
#include "engine/drawing/bounds.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/draw_order.h"
#include "engine/interface/button.h"
#include "engine/interface/canvas.h"
#include "engine/interface/canvas_group.h"
#include "engine/interface/event_system.h"
#include "engine/interface/image.h"
#include "engine/interface/input_field.h"
#include "engine/interface/layout.h"
#include "engine/interface/scroll_view.h"
#include "engine/interface/text.h"
#include "game/ui/styles/paper_button.h"

namespace {
constexpr float LookHeight = 1080;  // all lengths here are pixels of a screen so high
constexpr float Slack = 3, Unseen = 0.05f;

template <class T>
T* EnabledOn(const Object& object) {
    T* component = object.Get<T>();
    return component && component->IsEnabled() ? component : nullptr;
}

float LookPixels() { return LookHeight / Screen::Size().y; }
Rect WholeScreen() { return {{}, Screen::Size() * LookPixels()}; }

Rect OnScreen(const Object& object, const Rect& local) {
    const Canvas& canvas = *object.GetInParents<Canvas>();
    const Vector2 a = canvas.WorldToScreen(object.ToWorld(local.min)) * LookPixels();
    const Vector2 b = canvas.WorldToScreen(object.ToWorld(local.max)) * LookPixels();
    return {{std::min(a.x, b.x), std::min(a.y, b.y)}, {std::max(a.x, b.x), std::max(a.y, b.y)}};
}
Rect OnScreen(const Object& object) { return OnScreen(object, RectTransform::LocalRectOf(object)); }

bool FitsAcross(const Rect& inner, const Rect& outer) {
    return inner.min.x > outer.min.x - Slack && inner.max.x < outer.max.x + Slack;
}
bool FitsUpright(const Rect& inner, const Rect& outer) {
    return inner.min.y > outer.min.y - Slack && inner.max.y < outer.max.y + Slack;
}
bool Fits(const Rect& inner, const Rect& outer) { return FitsAcross(inner, outer) && FitsUpright(inner, outer); }

// A pop-up's fader, or the wall of a page.
bool IsCover(const Object& object) {
    const auto* image = EnabledOn<Image>(object);
    return image && image->blocksTouches && Fits(WholeScreen(), OnScreen(object));
}

void CollectShown(Object& object, std::vector<Object*>& shown) {
    const auto* group = EnabledOn<CanvasGroup>(object);
    const bool isFolded = !object.Get<Canvas>() && std::abs(object.LocalScale().x * object.LocalScale().y) < Unseen * Unseen;
    if (isFolded || (group && group->alpha < Unseen)) return;
    if (IsCover(object)) shown.clear();
    shown.push_back(&object);
    for (Object* child : object.Children()) {
        if (child->IsActive() && !child->Get<Canvas>()) CollectShown(*child, shown);
    }
}

// From back to front, beginning with the foremost cover.
std::vector<Object*> Shown() {
    std::vector<Canvas*> canvases = Object::FindAll<Canvas>();
    std::erase_if(canvases, [](const Canvas* canvas) { return !canvas->IsEnabled(); });
    std::ranges::stable_sort(canvases, [](Canvas* a, Canvas* b) { return a != b && DrawOrder::IsInFront(*b, *a); });
    std::vector<Object*> shown;
    for (Canvas* canvas : canvases) CollectShown(canvas->Owner(), shown);
    return shown;
}

enum class ESight { Whole, ScrolledAway, CutOff };

ESight SightOf(const Object& object, const Rect& rect) {
    for (const Object* above = object.Parent(); above; above = above->Parent()) {
        if (!EnabledOn<RectMask>(*above) || Fits(rect, OnScreen(*above))) continue;
        const ScrollView* list = above->GetInParents<ScrollView>();
        const bool isCutAcross = !FitsAcross(rect, OnScreen(*above)), isCutUpright = !FitsUpright(rect, OnScreen(*above));
        const bool scrollsThere = list && (list->horizontal || !isCutAcross) && (list->vertical || !isCutUpright);
        return scrollsThere ? ESight::ScrolledAway : ESight::CutOff;
    }
    return Fits(rect, WholeScreen()) ? ESight::Whole : ESight::CutOff;
}

// A text without a box has the paper that it stands on.
bool LeavesItsPaper(const Object& object, const Rect& letters) {
    for (const Object* above = object.Parent(); above; above = above->Parent()) {
        if (!above->Get<RectTransform>() || !OnScreen(*above).Contains(letters.Center())) continue;
        return !FitsAcross(letters, OnScreen(*above));
    }
    return false;
}

// The label of the kit's button stays empty where an icon, or anything that was added to it, speaks instead.
bool IsSpareLabel(const Text& text) {
    const PaperButton* paper = text.Owner().GetInParents<PaperButton>();
    if (!paper || paper->textLabel != &text) return false;
    const bool hasAddition = paper->imagePin->Owner().Parent()->Children().back() != &paper->imagePin->Owner();
    return paper->imageIcon->GetSprite() || hasAddition || !paper->Get<Button>();
}

const char* FaultOf(const Text& text) {
    const Object& object = text.Owner();
    const InputField* field = object.GetInParents<InputField>();
    if (text.color.a < Unseen || (field && field->label == &text)) return nullptr;
    if (text.GetText().empty()) return IsSpareLabel(text) ? nullptr : "the text is empty";
    if (text.GetText().find("%U") != std::string::npos) return "the text is unfilled";

    const Rect box = RectTransform::LocalRectOf(object), letters = OnScreen(object, text.Layout().Bounds());
    if (box.Width() > 0 && text.RenderedWidth() > box.Width() + Slack) return "the text is wider than its box";
    const bool isTooHigh = box.Height() > 0 && text.Layout().LineCount() > 1 && text.RenderedHeight() > box.Height() + Slack;
    if (isTooHigh) return "the text is higher than its box";
    if (box.Width() == 0 && LeavesItsPaper(object, letters)) return "the text is wider than what it stands on";
    return SightOf(object, letters) == ESight::CutOff ? "the text is cut off" : nullptr;
}

// Its own rectangle; where it is a point, what its pictures cover.
Rect TouchRectOf(const Control& control) {
    Rect rect = OnScreen(control.Owner());
    if (rect.Width() > 0) return rect;
    for (const Image* image : control.Owner().GetAllInChildren<Image>()) {
        const Rect part = OnScreen(image->Owner());
        if (image->blocksTouches && part.Width() * part.Height() > rect.Width() * rect.Height()) rect = part;
    }
    return rect;
}

const char* FaultOf(const Control& control, float smallest) {
    const Object& object = control.Owner();
    if (!control.IsUsable() || IsCover(object)) return nullptr;
    const Button* button = dynamic_cast<const Button*>(&control);
    if (button && button->onClick.IsEmpty() && button->onPress.IsEmpty()) return "the button is bound to nothing";
    const Rect rect = TouchRectOf(control);
    if (std::min(rect.Width(), rect.Height()) < smallest - Slack) return "the control is too small for a finger";
    const ESight sight = SightOf(object, rect);
    if (sight != ESight::Whole) return sight == ESight::CutOff ? "the control is off the screen" : nullptr;
    const Object* touched = EventSystem::RectangleAt(rect.Center() / LookPixels());
    return touched && touched->IsInside(object) ? nullptr : "the control lies under something else";
}

bool IsExcepted(const Object* object, const std::vector<std::string>& except) {
    return object && (std::ranges::count(except, object->Name()) > 0 || IsExcepted(object->Parent(), except));
}
}  // namespace

std::vector<std::string> ScreenFaults(const std::vector<std::string>& except) {
    Layout::Update();
    const auto smallest = static_cast<float>(Content::Value("look/touch/smallest").AsNumber().value());
    std::vector<std::string> faults;
    for (const Object* object : Shown()) {
        if (IsExcepted(object, except)) continue;
        const char* fault = nullptr;
        if (const auto* text = EnabledOn<Text>(*object)) fault = FaultOf(*text);
        if (const auto* control = EnabledOn<Control>(*object); control && !fault) fault = FaultOf(*control, smallest);
        if (fault) faults.push_back(Join(object->Path(), ": ", fault));
    }
    return faults;
}

void ExpectSoundScreen(Player& player, std::string_view name, const std::vector<std::string>& except) {
    const std::string picture = Join(name, "_", Screen::Width());
    player.Picture(picture);
    for (const std::string& fault : ScreenFaults(except)) ADD_FAILURE() << picture << ".png: " << fault;
}

void ExpectSoundAtEveryShape(Player& player, std::string_view name, const std::vector<std::string>& except) {
    const EngineSettings before = player.settings;
    for (const auto& [width, height] : ScreenShapes) {
        player.SetScreen(width, height, before.dpi);
        if (width == ScreenShapes[0].first) {
            player.Picture(Join(name, "_", width));
        } else {
            player.Frames();
        }
        for (const std::string& fault : ScreenFaults(except)) ADD_FAILURE() << name << " at " << width << ": " << fault;
    }
    player.SetScreen(before.screenWidth, before.screenHeight, before.dpi);
    player.Frames();
}
