/*
 * Finds faults in what a screen shows: texts that are empty, spill over or lie under something,
 * and controls that are unbound, too small or out of reach. Shown lists the visible objects from
 * back to front, so what stands later in the list is painted over what stands earlier.
 * ScreenFaults judges them in pixels of a screen 1080 high and returns the faults; the two public
 * Expect functions report them as test failures. Both then call ExpectSoundInHands, which puts the
 * screen on handhelds of a similar shape, judges it in millimetres and sets the size back.
 */
#include "tests/driver/screen_check.h"

#include <gtest/gtest.h>

#include <cmath>

#include "engine/data/content.h"
#include "engine/data/numbers.h"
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
// Slack is how far something may stick out before it counts. Unseen is an opacity, and in
// CollectShown also a scale along each side.
constexpr float Slack = 3, Unseen = 0.05f;
constexpr std::string_view PaintedHandheld = "small phone";  // the letters are smallest there

template <class T>
T* EnabledOn(const Object& object) {
    T* component = object.Get<T>();
    return component && component->IsEnabled() ? component : nullptr;
}

// Turns device pixels into those of the look: 2 on a screen 540 high. Dividing by it leads back to
// device pixels, as the calls to EventSystem and Picture need.
float LookPixels() { return LookHeight / Screen::Size().y; }
Rect WholeScreen() { return {{}, Screen::Size() * LookPixels()}; }

Rect OnScreen(const Object& object, const Rect& local) {
    const Canvas& canvas = *object.GetInParents<Canvas>();
    const Vector2 a = canvas.WorldToScreen(object.ToWorld(local.min)) * LookPixels();
    const Vector2 b = canvas.WorldToScreen(object.ToWorld(local.max)) * LookPixels();
    // The corners may have changed places on the way, as in a mirrored object, and the comparisons
    // need min below max.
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
    // An object shrunk to less than 0.05 x 0.05 counts as folded away, and its children with it. A
    // canvas's own scale is left out of this.
    const bool isFolded = !object.Get<Canvas>() && std::abs(object.LocalScale().x * object.LocalScale().y) < Unseen * Unseen;
    if (isFolded || (group && group->alpha < Unseen)) return;
    // Whatever is behind a cover is forgotten, also from canvases further back. The cover is added
    // after the clearing, so it stays in the list itself.
    if (IsCover(object)) shown.clear();
    shown.push_back(&object);
    for (Object* child : object.Children()) {
        // A canvas inside another has its own place in the order, and Shown visits it by itself;
        // going into it here would list it twice.
        if (child->IsActive() && !child->Get<Canvas>()) CollectShown(*child, shown);
    }
}

// From back to front, beginning with the foremost cover.
std::vector<Object*> Shown() {
    std::vector<Canvas*> canvases = Object::FindAll<Canvas>();
    std::erase_if(canvases, [](const Canvas* canvas) { return !canvas->IsEnabled(); });
    // The canvas that is in front sorts last. The check for a != b keeps an element from coming
    // before itself, which a sort must not see; equals keep the order in which they were found.
    std::ranges::stable_sort(canvases, [](Canvas* a, Canvas* b) { return a != b && DrawOrder::IsInFront(*b, *a); });
    std::vector<Object*> shown;
    for (Canvas* canvas : canvases) CollectShown(canvas->Owner(), shown);
    return shown;
}

// ScrolledAway is no fault, as the user can scroll there; CutOff is one.
enum class ESight { Whole, ScrolledAway, CutOff };

ESight SightOf(const Object& object, const Rect& rect) {
    for (const Object* above = object.Parent(); above; above = above->Parent()) {
        // The nearest mask that doesn't hold the rectangle decides; masks that hold it are passed
        // over.
        if (!EnabledOn<RectMask>(*above) || Fits(rect, OnScreen(*above))) continue;
        const ScrollView* list = above->GetInParents<ScrollView>();
        const bool isCutAcross = !FitsAcross(rect, OnScreen(*above)), isCutUpright = !FitsUpright(rect, OnScreen(*above));
        // It must be possible to scroll in each direction in which the rectangle sticks out. In a
        // list that is only vertical, a row below the edge is scrolled away, but one that is too
        // wide is cut off.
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
    // An addition shows by the pin no longer being its parent's last child.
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
    // A box without width sets no limit here; LeavesItsPaper takes its place below.
    if (box.Width() > 0 && text.RenderedWidth() > box.Width() + Slack) return "the text is wider than its box";
    // A single line may be higher than its box; only a text of several lines is judged by height.
    const bool isTooHigh = box.Height() > 0 && text.Layout().LineCount() > 1 && text.RenderedHeight() > box.Height() + Slack;
    if (isTooHigh) return "the text is higher than its box";
    if (box.Width() == 0 && LeavesItsPaper(object, letters)) return "the text is wider than what it stands on";
    return SightOf(object, letters) == ESight::CutOff ? "the text is cut off" : nullptr;
}

// ---- What lies on a text

std::vector<Rect> LettersOf(const Text& text) {
    std::vector<Rect> letters;
    for (const Glyph& glyph : text.Layout().Glyphs()) {
        if (glyph.isVisible) letters.push_back(OnScreen(text.Owner(), {glyph.corners[0], glyph.corners[2]}));
    }
    return letters;
}

bool IsAnyIn(const std::vector<Rect>& letters, const Rect& place) {
    // A letter counts as covered when its centre is covered; an edge that is touched does not
    // matter.
    return std::ranges::any_of(letters, [&](const Rect& letter) { return place.Contains(letter.Center()); });
}

// Its own rectangle; where it is a point, what its pictures cover.
Rect TouchRectOf(const Control& control) {
    Rect rect = OnScreen(control.Owner());
    if (rect.Width() > 0) return rect;
    for (const Image* image : control.Owner().GetAllInChildren<Image>()) {
        const Rect part = OnScreen(image->Owner());
        // The largest picture that takes touches wins. Without one the rectangle stays a point.
        if (image->blocksTouches && part.Width() * part.Height() > rect.Width() * rect.Height()) rect = part;
    }
    return rect;
}

bool IsSeen(const Object& object) {
    const auto* image = EnabledOn<Image>(object);
    return (image && image->color.a > Unseen) ||
           std::ranges::any_of(object.Children(), [](const Object* child) { return child->IsActive() && IsSeen(*child); });
}

// The first of those that are painted later: a control, or another text.
const Object* FindCoverOf(const Text& text, std::span<Object* const> later) {
    if (text.color.a < Unseen || SightOf(text.Owner(), OnScreen(text.Owner(), text.Layout().Bounds())) != ESight::Whole)
        return nullptr;
    const std::vector<Rect> letters = LettersOf(text);
    for (const Object* object : later) {
        const auto* control = EnabledOn<Control>(*object);
        // A control that holds the text is its own button, not a cover over it, and one without a
        // visible picture hides nothing.
        if (control && !text.Owner().IsInside(*object) && !IsCover(*object) && IsSeen(*object) &&
            IsAnyIn(letters, TouchRectOf(*control)))
            return object;
        const auto* other = EnabledOn<Text>(*object);
        if (!other || other->color.a < Unseen) continue;
        const Rect place = OnScreen(*object, other->Layout().Bounds());
        // The bounds are a quick first test. Letter by letter decides, so that two texts whose
        // boxes overlap, but whose letters don't, pass.
        if (SightOf(*object, place) != ESight::Whole || !IsAnyIn(letters, place)) continue;
        if (std::ranges::any_of(LettersOf(*other), [&](const Rect& letter) { return IsAnyIn(letters, letter); })) return object;
    }
    return nullptr;
}

// Null means no fault. With smallest 0 the size is not judged, as ExpectSoundInHand wants it:
// HandFaultOf measures that in millimetres.
const char* FaultOf(const Control& control, float smallest) {
    const Object& object = control.Owner();
    if (!control.IsUsable() || IsCover(object)) return nullptr;
    const Button* button = dynamic_cast<const Button*>(&control);
    if (button && button->onClick.IsEmpty() && button->onPress.IsEmpty()) return "the button is bound to nothing";
    const Rect rect = TouchRectOf(control);
    if (std::min(rect.Width(), rect.Height()) < smallest - Slack) return "the control is too small for a finger";
    const ESight sight = SightOf(object, rect);
    if (sight != ESight::Whole) return sight == ESight::CutOff ? "the control is off the screen" : nullptr;
    // EventSystem takes device pixels. The hit may be the control or a part inside it; no hit at
    // all is a fault, too.
    const Object* touched = EventSystem::RectangleAt(rect.Center() / LookPixels());
    return touched && touched->IsInside(object) ? nullptr : "the control lies under something else";
}

bool IsExcepted(const Object* object, const std::vector<std::string>& except) {
    // A name on the list also exempts all that lies below the object that bears it. The chain ends
    // at a missing parent, with false.
    return object && (std::ranges::count(except, object->Name()) > 0 || IsExcepted(object->Parent(), except));
}

// ---- In the hand. All lengths are millimetres.

constexpr float SmallestOnTablet = 9;
constexpr float SmallestOnPhone = 7, SmallestToSeeOnPhone = 5;  // with the gap in which a finger still means it; without
constexpr float CapitalShare = 0.705f;                          // of the font size
constexpr float SmallestCapitals = 1.5f, SentenceCapitals = 2, LargeCapitals = 2;
constexpr float Contrast = 4.5f, ContrastOfLarge = 3, Grain = 0.05f;  // the last is the paper's

// Letters that are smaller or paler, since a phone can't give them more.
constexpr struct {
    // The part is looked for anywhere in the object's path. One that ends in a slash matches what
    // lies below that object, but not the object itself.
    std::string_view part, reason;
    bool isOnTabletsToo = false;
} LeftOut[] = {
    {"Rows/Row/Name", "a group's long name shrinks in its row", true},
    {"Main Help/", "all bubbles of the composer's help show at once"},
    {"Editor Help/", "the same"},
    {"Study Groups Canvas/", "a teacher's tables want a tablet"},
    {"Education Material Screen Canvas/", "the same"},
    {"Window/Grown-ups/", "seven buttons in a row, once all web pages are set"},
    {"Profile Module/", "the first form shows whole, above its keyboard"},
    {"Edited Profile/Form/", "the same"},
    {"Window/Sign In Module/", "a grown-up's form, which shows whole"},
    {"Window/Account Form/", "the same"},
    {"Wheel Page/Side/", "the wheel takes the room"},
    {"Age Info/", "a letter to grown-ups"},
    {"Shared Device/Note", "a note to teachers"},
    {"Reward Card/", "the calendar behind it takes the whole height"},
    {"Electronic Tab/", "a long word"},
    {"Lock/Level/Value", "a number on a small seal"},
    {"Window/Choices/", "what is still closed is pale"},
    {"Notice/Bubble/Sheet/", "it stands between the counters and the island; its button says it, too"},
    {"Sign/Ribbon/", "a picture on the trophy road"},
    {"Finished Song/Label", "a song's name on a small card, beside its picture"},
    {"Task Description/Typed", "a long text of a teacher's own"},
};

bool IsLeftOut(const Object& object) {
    const std::string path = object.Path();
    return std::ranges::any_of(LeftOut, [&](const auto& each) {
        return (Screen::IsPhone() || each.isOnTabletsToo) && path.find(each.part) != path.npos;
    });
}

// With 540 device pixels in height, 100 pixels of the look are 50 on the device, and at 10 pixels
// a millimetre that makes 5.
float Millimetres(float lookPixels) { return lookPixels / LookPixels() / Screen::PixelsPerMillimetre(); }

float Luminance(Color color) {
    // Undoes the sRGB curve, since brightness adds up only in linear light. The weights sum to 1,
    // so white gives 1 and black 0.
    const auto linear = [](float value) {
        return value <= 0.04045f ? value / 12.92f : std::pow((value + 0.055f) / 1.055f, 2.4f);
    };
    return 0.2126f * linear(color.r) + 0.7152f * linear(color.g) + 0.0722f * linear(color.b);
}

// The screen as it would be without any letters.
Picture LookBehind(const std::vector<Text*>& texts, Player& player) {
    std::vector<float> alphas;
    // The opacities are kept by position and put back below. A text must not be in the list twice:
    // its second entry would keep 0, and it would stay invisible.
    for (Text* text : texts) alphas.push_back(std::exchange(text->color.a, 0.f));
    Picture behind = player.Look();
    for (size_t index = 0; index < texts.size(); ++index) texts[index]->color.a = alphas[index];
    return behind;
}

float ContrastOf(const Text& text, const Picture& behind) {
    const Rect letters = OnScreen(text.Owner(), text.Layout().Bounds());
    float sum = 0, count = 0;
    for (float y = letters.min.y; y < letters.max.y; y += 4) {
        for (float x = letters.min.x; x < letters.max.x; x += 4, ++count) {
            sum += Luminance(behind.At(static_cast<int>(x / LookPixels()), static_cast<int>(y / LookPixels())));
        }
    }
    // A half-transparent ink is mixed with its paper: black at opacity 0.5 on white counts as 0.5.
    const float paper = sum / std::max(count, 1.f), ink = Lerp(paper, Luminance(text.color), text.color.a);
    // The contrast ratio of WCAG: black on white gives 1.05 / 0.05 = 21, and equal tones give 1.
    // Which of the two is lighter does not matter.
    return (std::max(paper, ink) + 0.05f) / (std::min(paper, ink) + 0.05f);
}

// Some picture that is no control, as a banner.
bool IsAnyLetterHidden(const Text& text, const Picture& picture, const Picture& behind) {
    const auto isSeen = [&](const Rect& letter) {
        const Vector2 min = letter.min / LookPixels(), max = letter.max / LookPixels();
        for (int y = static_cast<int>(min.y); y <= static_cast<int>(max.y); ++y) {
            for (int x = static_cast<int>(min.x); x <= static_cast<int>(max.x); ++x) {
                // One pixel that differs between the pictures with and without letters proves that
                // the letter shows. Both must be of the same state of the screen, or a movement
                // behind the letter would pass for it.
                if (picture.At(x, y) != behind.At(x, y)) return true;
            }
        }
        return false;
    };
    return !std::ranges::all_of(LettersOf(text), isSeen);
}

float CapitalsOf(const Text& text) {
    const Canvas& canvas = *text.Owner().GetInParents<Canvas>();
    // A step of one unit upwards, measured on the screen, takes in scale and rotation. If it is 1
    // pixel long, at 10 pixels a millimetre, a font size of 30 gives capitals of 30 * 0.705 / 10 =
    // 2.1 mm.
    const Vector2 up = canvas.WorldToScreen(text.Owner().ToWorld({0, 1})) - canvas.WorldToScreen(text.Owner().ToWorld({}));
    return up.Length() / Screen::PixelsPerMillimetre() * text.Layout().FontSize() * CapitalShare;
}

int CountWords(std::string_view text) {
    int words = 0;
    for (size_t index = 0; index < text.size(); ++index) {
        // A word must begin with a letter: "Play 3 songs" has two.
        const bool begins = index == 0 || text[index - 1] == ' ' || text[index - 1] == '\n';
        words += begins && std::isalpha(static_cast<unsigned char>(text[index]));
    }
    return words;
}

// A text of several words must be read; a shorter one is the caption of a picture.
std::string HandFaultOf(const Text& text, const Picture* behind) {
    const Object& object = text.Owner();
    const Control* control = object.GetInParents<Control>();
    if (text.color.a < Unseen || text.GetText().empty() || (control && !control->IsUsable())) return {};
    if (SightOf(object, OnScreen(object, text.Layout().Bounds())) != ESight::Whole) return {};
    const float capitals = CapitalsOf(text);
    // Four counted words or more make a sentence, which wants capitals of 2 mm in place of 1.5.
    const bool isSentence = CountWords(text.GetText()) > 3;
    const float smallest = isSentence ? SentenceCapitals : SmallestCapitals;
    if (capitals < smallest)
        return Join("letters of ", Numbers::Fixed(capitals, 2), " mm, where an eye wants ", Numbers::Fixed(smallest, 1));
    if (!behind) return {};
    // Letters below 2 mm want 4.5, larger ones 3; a sentence that gets here is always among the
    // larger.
    const float contrast = ContrastOf(text, *behind), wanted = capitals < LargeCapitals ? Contrast : ContrastOfLarge;
    return contrast < wanted - Grain
               ? Join("a contrast of ", Numbers::Fixed(contrast, 1), ", where letters want ", Numbers::Fixed(wanted, 1))
               : "";
}

// How far a finger may miss the middle of a control and still press it: a finger that comes down beside it means it, too.
float ReachOf(const Control& control, Vector2 middle, Vector2 direction) {
    constexpr float Step = 0.1f, Enough = SmallestOnPhone;
    float reach = 0;
    const auto isPressed = [&](float millimetres) {
        const Object* pressed = EventSystem::PressedAt(middle + direction * (millimetres * Screen::PixelsPerMillimetre()));
        return pressed && pressed->IsInside(control.Owner());
    };
    while (reach < Enough && isPressed(reach + Step)) reach += Step;
    return reach;
}

float SizeToSee(const Control& control) {
    const Rect rect = TouchRectOf(control);
    return Millimetres(std::min(rect.Width(), rect.Height()));
}

std::string HandFaultOf(const Control& control) {
    constexpr float Rounding = 0.05f;
    const float wanted = Screen::IsPhone() ? SmallestOnPhone : SmallestOnTablet, size = SizeToSee(control);
    // On a phone 7 mm pass at once, less than 5 fail, and between them ReachOf decides: the gap
    // around a control of 6 mm may make up for the rest. On a tablet both limits are 9, so that
    // size alone decides.
    if (size > wanted - Rounding || SightOf(control.Owner(), TouchRectOf(control)) != ESight::Whole) return {};
    const float wantedToSee = Screen::IsPhone() ? SmallestToSeeOnPhone : SmallestOnTablet;
    if (size < wantedToSee - Rounding)
        return Join("a control of ", Numbers::Fixed(size, 1), " mm, where ", Numbers::Fixed(wantedToSee, 0), " can be aimed at");
    const Vector2 middle = TouchRectOf(control).Center() / LookPixels();
    // Left and right are added up, then above and below, and the smaller sum counts. The middle is
    // in device pixels, as PressedAt wants it.
    const float across = ReachOf(control, middle, {-1, 0}) + ReachOf(control, middle, {1, 0});
    const float reach = std::min(across, ReachOf(control, middle, {0, -1}) + ReachOf(control, middle, {0, 1}));
    return reach < wanted - Rounding
               ? Join("a fingertip has ", Numbers::Fixed(reach, 1), " mm to hit, and wants ", Numbers::Fixed(wanted, 0))
               : "";
}

std::string CoverFaultOf(const Text& text, const std::vector<Object*>& shown, size_t place) {
    // Begins after the text itself, for only what is painted later can cover it.
    const Object* cover = FindCoverOf(text, std::span(shown).subspan(place + 1));
    return cover ? Join("the text lies under ", cover->Path()) : "";
}

// A string_view must not be made from a null pointer.
std::string_view OrNothing(const char* fault) { return fault ? fault : ""; }

// In its true size on a screen of that dpi, with a child's fingertip on the smallest control.
void DrawFingertip(Picture& picture, const Control& control) {
    constexpr float FingertipRadius = 5, Rim = 0.3f;
    const Vector2 middle = TouchRectOf(control).Center() / LookPixels();
    for (int y = 0; y < picture.Height(); ++y) {
        for (int x = 0; x < picture.Width(); ++x) {
            const float away =
                Distance(middle, Vector2(static_cast<float>(x), static_cast<float>(y))) / Screen::PixelsPerMillimetre();
            if (std::abs(away - FingertipRadius) < Rim) picture.Set(x, y, Color(1, 0, 1));
        }
    }
}

void ExpectSoundInHand(Player& player, const Handheld& device, std::string_view name, const std::vector<std::string>& except) {
    player.SetScreen(device.width, device.height, device.Dpi());
    player.Frames(2);
    std::vector<Text*> texts;
    const Control* smallest = nullptr;
    bool isSound = true;
    const auto expect = [&](const Object& object, std::string_view fault) {
        if (fault.empty()) return;
        isSound = false;
        ADD_FAILURE() << name << " on a " << device.name << ": " << object.Path() << ": " << fault;
    };
    const std::vector<Object*> shown = Shown();
    for (size_t index = 0; index < shown.size(); ++index) {
        Object* object = shown[index];
        if (IsExcepted(object, except)) continue;
        if (auto* text = EnabledOn<Text>(*object)) {
            texts.push_back(text);
            expect(*object, OrNothing(FaultOf(*text)));
            expect(*object, CoverFaultOf(*text, shown, index));
        }
        const auto* control = EnabledOn<Control>(*object);
        if (!control || !control->IsUsable() || IsCover(*object)) continue;
        expect(*object, OrNothing(FaultOf(*control, 0)));
        expect(*object, HandFaultOf(*control));
        if (SightOf(*object, TouchRectOf(*control)) != ESight::Whole) continue;
        if (!smallest || SizeToSee(*control) < SizeToSee(*smallest)) smallest = control;
    }
    const bool isPainted = device.name == PaintedHandheld;
    // LookBehind has given the letters back before the second picture is taken, so that the two
    // differ where letters show.
    const Picture behind = isPainted ? LookBehind(texts, player) : Picture();
    Picture picture = isPainted ? player.Look() : Picture();
    for (const Text* text : texts) {
        // The exceptions cover size and contrast; a hidden letter is reported for those texts,
        // too.
        if (!IsLeftOut(text->Owner())) expect(text->Owner(), HandFaultOf(*text, isPainted ? &behind : nullptr));
        const bool isWhole = SightOf(text->Owner(), OnScreen(text->Owner(), text->Layout().Bounds())) == ESight::Whole;
        if (isPainted && isWhole && text->color.a > Unseen && IsAnyLetterHidden(*text, picture, behind))
            expect(text->Owner(), "a letter lies under something");
    }
    // The painted handheld always leaves a picture, the others only after a fault.
    if (!isPainted && isSound) return;
    if (!isPainted) picture = player.Look();
    if (smallest) DrawFingertip(picture, *smallest);
    player.Keep(picture, isPainted ? Join("hand_", name) : Join("hand_", name, "_", device.width));
}

// A screen that is laid out as it opens is only tried on devices of about its shape.
void ExpectSoundInHands(Player& player, std::string_view name, const std::vector<std::string>& except) {
    const EngineSettings before = player.settings;
    // The shape is read before the loop, which changes the screen: from 2.0 a device of 2.16 is
    // tried, one of 1.78 is not.
    const float aspect = Screen::Aspect();
    for (const Handheld& device : Handhelds) {
        const float other = static_cast<float>(device.width) / static_cast<float>(device.height);
        if (std::abs(aspect - other) < 0.2f) ExpectSoundInHand(player, device, name, except);
    }
    player.SetScreen(before.screenWidth, before.screenHeight, before.dpi);
    player.Frames();
}
}  // namespace

std::vector<std::string> ScreenFaults(const std::vector<std::string>& except) {
    // Brings the rectangles up to date before they are measured.
    Layout::Update();
    const auto smallest = static_cast<float>(Content::Value("look/touch/smallest").AsNumber().value());
    std::vector<std::string> faults;
    const std::vector<Object*> shown = Shown();
    for (size_t index = 0; index < shown.size(); ++index) {
        const Object* object = shown[index];
        if (IsExcepted(object, except)) continue;
        std::string fault;
        if (const auto* text = EnabledOn<Text>(*object)) {
            fault = OrNothing(FaultOf(*text));
            // One fault an object: covers are looked for once the text itself is in order, and a
            // control on the same object is judged after both.
            if (fault.empty()) fault = CoverFaultOf(*text, shown, index);
        }
        if (const auto* control = EnabledOn<Control>(*object); control && fault.empty())
            fault = OrNothing(FaultOf(*control, smallest));
        if (!fault.empty()) faults.push_back(Join(object->Path(), ": ", fault));
    }
    return faults;
}

void ExpectSoundScreen(Player& player, std::string_view name, const std::vector<std::string>& except) {
    const std::string picture = Join(name, "_", Screen::Width());
    player.Picture(picture);
    for (const std::string& fault : ScreenFaults(except)) ADD_FAILURE() << picture << ".png: " << fault;
    ExpectSoundInHands(player, name, except);
}

void ExpectSoundAtEveryShape(Player& player, std::string_view name, const std::vector<std::string>& except) {
    const EngineSettings before = player.settings;
    for (const auto& [width, height] : ScreenShapes) {
        player.SetScreen(width, height, before.dpi);
        // A picture is kept of the first shape; for the others a frame is run, so that the checks
        // meet the new size.
        if (width == ScreenShapes[0].first) {
            player.Picture(Join(name, "_", width));
        } else {
            player.Frames();
        }
        for (const std::string& fault : ScreenFaults(except)) ADD_FAILURE() << name << " at " << width << ": " << fault;
        ExpectSoundInHands(player, name, except);
    }
    player.SetScreen(before.screenWidth, before.screenHeight, before.dpi);
    player.Frames();
}
