// Building blocks, also those that no screen places yet, each on its main path.

#include "engine/drawing/camera.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/interface/button.h"
#include "engine/interface/canvas_group.h"
#include "engine/interface/image.h"
#include "game/core/camera/camera_swipe.h"
#include "game/core/camera/camera_zoom.h"
#include "game/core/camera/scrolling_dampen_smooth.h"
#include "game/core/camera/scrolling_layer.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/sound/audio_behaviours.h"
#include "game/core/sound/sound_manager.h"
#include "game/economy/shop/coin_shop_pop_up.h"
#include "game/flow/server_connector_manager.h"
#include "game/ui/common_assets_manager.h"
#include "game/ui/popups/base_pop_up.h"
#include "game/ui/popups/blockers.h"
#include "game/ui/popups/confirmation_pop_up.h"
#include "game/ui/popups/message_pop_up.h"
#include "game/ui/popups/pop_up_faders.h"
#include "game/ui/styles/gui_button_type.h"
#include "game/ui/styles/gui_color.h"
#include "tests/ui/pop_up_test.h"

namespace {
using SmallPartsTest = PopUpTest;

// SetUp does not call the one it overrides: these tests begin in an empty scene that holds the map
// camera and the world input. The accessors look the camera up again at each call and dereference
// without a check, so they need what SetUp has loaded.
class CameraPartsTest : public PopUpTest {
protected:
    void SetUp() override {
        player.GoTo(ESceneType::EmptyScene);
        player.LoadObjects(R"([{"template": "input/map_camera"}, {"template": "input/world_input"}])");
        player.Frames();
    }

    static Camera& View() { return *Camera::Main(); }
    static CameraSwipe& Swipe() { return *View().Get<CameraSwipe>(); }
    static CameraZoom& Zoom() { return *View().Get<CameraZoom>(); }
};
}  // namespace

TEST_F(SmallPartsTest, APopUpThatWentWithItsCanvasHoldsTheWorldNoLonger) {
    ConfirmationPopUp::Instance()->ShowPopUp("Leave?");
    // Switching the canvas off takes the pop-up away while it is open, without its being closed.
    // If its hold on the input stayed behind, closing the later message would not be enough to
    // make the world listen again.
    CommonAssetsManager::Instance()->EnableCanvas(ECommonAsset::Confirmation, false);
    player.GoTo(ESceneType::MapPop);
    MessagePopUp::Instance()->ShowPopUp("Hello");
    Settle();
    TapBeside();
    EXPECT_TRUE(IsWorldListening());
}

TEST_F(SmallPartsTest, AMessageLeavesTheInputToTheShopThatHoldsIt) {
    MessagePopUp& message = *MessagePopUp::Instance();
    // The shop takes the input first and the message comes on top of it. Closing the message has
    // to give back its own hold and leave the shop's, so in the end the message is gone and the
    // world still does not listen.
    CoinShopPopUp::Instance()->Open();
    message.ShowPopUp("Bought");
    Settle();
    TapBeside();
    EXPECT_FALSE(message.IsShowing() || IsWorldListening());
}

TEST_F(SmallPartsTest, MasksAndTheSharedFaderSwallowTapsOnlyWhileTheyShow) {
    Place(R"({"name": "Mask", "RectTransform": {"anchor": "Stretch"}, "Image": {}, "BlockerMaskBehind": {"myImage": "."}},
        {"name": "Simple", "SimplePopUp": {"mainElements": ["Page/Simple/Sheet"]},
         "children": [{"name": "Sheet", "RectTransform": {"size": [4000, 4000]}, "Image": {}}]},
        {"name": "Bare", "BasePopUp": {}, "RectTransform": {"anchor": "Top"}, "PopUpOffsetFromTop": {}})");
    Settle();
    // The description gives Bare no position, so the -60 has to come from PopUpOffsetFromTop. It
    // is there before the pop-up has been shown.
    EXPECT_EQ(player.Find<RectTransform>("Bare").AnchoredPosition().y, -60);
    auto& mask = player.Find<BlockerMaskBehind>("Page/Mask");
    auto& simple = player.Find<SimplePopUp>("Simple");
    auto& bare = player.Find<BasePopUp>("Bare");
    // Three kinds of cover: a mask stretched over its parent, a pop-up with a sheet of 4000 by
    // 4000, and a bare pop-up without an image of its own, where something outside it has to catch
    // the taps.
    const std::pair<std::function<void()>, std::function<void()>> covers[] = {
        {[&] { mask.Show(); }, [&] { mask.Hide(); }},
        {[&] { simple.ShowPopUp(); }, [&] { simple.ClosePopUp(); }},
        {[&] { bare.ShowPopUp(); }, [&] { bare.ClosePopUp(); }}};
    // The button is tried again after each cover has gone and before the next one comes, so a
    // blocker left behind shows in the round that left it.
    for (const auto& [show, hide] : covers) {
        show(), Settle();
        EXPECT_FALSE(player.CanTouch("Settings Button"));
        hide(), Settle();
        EXPECT_TRUE(player.CanTouch("Settings Button"));
    }
}

TEST_F(SmallPartsTest, ColoursFollowTheirRoleAndTheirButton) {
    Place(
        R"({"name": "Main", "Image": {}, "Gradient": {}, "Button": {}, "GuiButtonActionPopUpDefault": {"myImage": ".", "myGradient": "."}},
        {"name": "Tab", "Image": {}, "Button": {},
         "GuiToggle": {"myImage": ".", "colorButtonEnabled": ["#ff0000"], "colorButtonDisabled": ["#0000ff"]}},
        {"name": "Sky", "Image": {}, "Gradient": {}, "GuiColorBackgroundBlueGradient": {"blueGradientNumber": 3}})");
    const TunerGuiColors& roles = *TunerGuiColors::Instance();
    // Number 3 picks the list colorBackgroundBlueGradient3. Its entry 1 is the bottom colour,
    // while entry 0 of such a list is the top one, as the check of the main button below shows.
    // The lists are read from the tuner, so a new palette needs no change here.
    EXPECT_EQ(player.Find<Gradient>("Page/Sky").bottom, roles.colorBackgroundBlueGradient3.at(1));
    // The second true matters: colours that change once and do not find their way back would pass
    // with on and off alone.
    for (const bool isOn : {true, false, true}) {
        player.Find<Button>("Page/Main").SetOn(isOn);
        player.Find<Button>("Tab").SetOn(isOn);
        player.Frames();
        const ColorList& main =
            isOn ? roles.colorPopUpDefaultButtonBackgroundActive : roles.colorPopUpDefaultButtonBackgroundDisabled;
        EXPECT_EQ(player.Find<Gradient>("Page/Main").top, main.at(0));
        // The tab's two lists go by whether it can be pressed, not by whether it is chosen: on, it
        // wears colorButtonDisabled, #0000ff, with a blue of 1; off, it wears #ff0000, with a blue
        // of 0.
        EXPECT_EQ(player.Find<Image>("Tab").color.b, isOn ? 1 : 0);
    }
}

TEST_F(SmallPartsTest, InfoButtonsAndSignpostsWearTheirStyleAndFade) {
    Place(R"({"name": "Info", "RectTransform": {"size": [100, 100]},
         "GuiButtonType_InfoButton": {"imageBackground": "Page/Info/Face", "imageShadow": "Page/Info/Shadow",
                                      "rectTransformShadow": "Page/Info/Shadow", "imageInfoLetter": "Page/Info/Letter"},
         "children": [{"name": "Shadow", "RectTransform": {"anchor": "Stretch"}, "Image": {}}, {"name": "Face", "Image": {}},
                      {"name": "Letter", "Image": {}}]},
        {"name": "Sign", "GuiButtonType_Sprite": {"type": "MapSignOpen", "spriteBackground": "Page/Sign/Face", "spriteShadow": "Page/Sign/Shadow"},
         "children": [{"name": "Shadow", "SpriteRenderer": {"sprite": "ui/round_shadow"}}, {"name": "Face", "SpriteRenderer": {}}]})");
    const TunerGuiButtonTypes& styles = *TunerGuiButtonTypes::Instance();
    auto& info = player.Find<GuiButtonType_InfoButton>("Page/Info");
    // The description names no type for the info button, so the style is looked up by the type the
    // component has by itself, whichever that is.
    const GuiButtonStyleInfoButton infoStyle = styles.GetInfoButtonStyle(info.type);
    EXPECT_EQ(info.imageInfoLetter->color, infoStyle.colorInfoLetter);
    EXPECT_EQ(info.imageBackground->color, infoStyle.colorBackground.at(0));
    info.EnableVisuals(false);
    EXPECT_FALSE(info.imageInfoLetter->IsOn() || info.imageBackground->IsOn() || info.imageShadow->IsOn());

    auto& sign = player.Find<GuiButtonType_Sprite>("Page/Sign");
    const GuiButtonStyle signStyle = styles.GetButtonStyle(EGuiButtonType::MapSignOpen);
    sign.SetButtonAlpha(0.5f);
    EXPECT_EQ(sign.spriteBackground->color, signStyle.colors.at(0).WithAlpha(0.5f));
    // The face takes the given alpha as it is, but the shadow scales its own: a style with a
    // shadow alpha of 0.4 ends at 0.2 here.
    EXPECT_FLOAT_EQ(sign.spriteShadow->color.a, signStyle.shadowAlpha / 2);
    // The style gives the depth in pixels and the shadow lies in world units: a depth of 10 at 100
    // pixels per unit moves it by 0.1.
    EXPECT_FLOAT_EQ(sign.spriteShadow->Owner().LocalPosition().x,
                    signStyle.shadowDepth / sign.spriteShadow->sprite->pixelsPerUnit);
}

TEST_F(SmallPartsTest, PressHelpersTellOfHoldsClicksAndFlings) {
    Place(R"({"name": "Pad", "RectTransform": {"size": [1600, 400]}, "Image": {},
        "InputClickCaller": {}, "CheckButtonHeldDown": {}, "ScrollingDampenSmooth": {},
        "Button": {"onClick": "Page/Pad:InputClickCaller.OnClick", "onPress": "Page/Pad:CheckButtonHeldDown.OnPress",
                   "onRelease": "Page/Pad:CheckButtonHeldDown.OnRelease"}})");
    auto& caller = player.Find<InputClickCaller>("Pad");
    int clicks = 0;
    caller.onClicked.Add(&caller, [&] { ++clicks; });
    player.Frames();
    // This tap comes before EnableButton and must not count, which is why two taps make one click.
    player.TapAt(player.PixelOf("Pad"));
    caller.EnableButton(true);
    player.TapAt(player.PixelOf("Pad"));
    EXPECT_EQ(clicks, 1);

    auto& fling = player.Find<ScrollingDampenSmooth>("Pad");
    player.Press(player.PixelOf("Pad"));
    // Activate comes when the finger is down and has not moved yet, so the whole way of 300 pixels
    // falls into the time that the fling watches.
    fling.Activate();
    EXPECT_TRUE(caller.Get<CheckButtonHeldDown>()->IsHeldDown());
    InputFeed::FingerMove(0, player.PixelOf("Pad") + Vector2{300, -100});
    player.Lift();
    EXPECT_FALSE(caller.Get<CheckButtonHeldDown>()->IsHeldDown());
    // 300 pixels to the right make a force of about 3. The 100 along the other axis are left out,
    // so y is exactly 0.
    EXPECT_NEAR(fling.DampenForce().x, 3, 0.1f);
    EXPECT_EQ(fling.DampenForce().y, 0);
    EXPECT_TRUE(player.WaitUntil([&] { return !fling.IsSlowingDown(); }, 6));
}

TEST_F(SmallPartsTest, ThingsSoundLateOnDemandAndInALoop) {
    Place(R"({"name": "Late", "AudioSource": {}, "PlayAudioAfterDelay": {"delay": 0.3}},
        {"name": "Picked", "AudioSource": {}, "AudioClipSelector": {}},
        {"name": "Loop", "AudioSource": {}, "LoopingAudio": {"loopStart": 0.1, "loopEnd": 0.2}})");
    const Asset<AudioSample> clip = SoundManager::Instance()->soundPlayerLevelUp;
    player.Find<PlayAudioAfterDelay>("Late").clip = player.Find<LoopingAudio>("Loop").sound = clip;
    player.Find<AudioClipSelector>("Picked").clips = {{}, clip};
    // The list has two clips, the first of them empty, and 3 lies past its end. Something plays
    // only if the selector brings 3 back to index 1.
    player.Find<AudioClipSelector>("Picked").SetClipAndPlay(3);
    // After 0.2 seconds the delay of 0.3 is not over yet; the next wait brings the time to 0.5,
    // when it is.
    player.Wait(0.2f);
    EXPECT_TRUE(player.Find<AudioSource>("Picked").IsPlaying());
    EXPECT_FALSE(player.Find<AudioSource>("Late").IsPlaying());
    player.Wait(0.3f);
    EXPECT_TRUE(player.Find<AudioSource>("Late").IsPlaying());
    // The tolerance covers 0.08 to 0.22, the loop from 0.1 to 0.2 with a little to spare. A sound
    // that ran straight on would be near 0.5 by now.
    EXPECT_NEAR(player.Find<AudioSource>("Loop").Position(), 0.15f, 0.07f);
}

TEST_F(CameraPartsTest, ASliderHoldsTheCameraOnlyForItsOwnFinger) {
    Place(
        R"({"name": "Tempo", "position": [0, 300], "RectTransform": {"size": [400, 100]}, "Image": {}, "TempoSliderTouchBlocker": {}})");
    // The description cannot name the camera's component, so it is handed over here, before the
    // first touch needs it.
    player.Find<TempoSliderTouchBlocker>("Tempo").cameraSwipe = &Swipe();
    player.Press(player.PixelOf("Tempo"));
    EXPECT_FALSE(Swipe().IsSwipeEnabled());
    player.Lift();
    const float before = View().Owner().Position().x;
    // The finger goes 500 pixels to the left, so the camera has to go to the right. That it moves
    // at all shows that lifting the finger has given the swipe back.
    player.Swipe({1400, 400}, {900, 400});
    EXPECT_GT(View().Owner().Position().x, before + 1);
}

TEST_F(CameraPartsTest, AHeldZoomKeepsToItsLimitsAndTheBoundsAlsoWhileFingersAreOff) {
    Swipe().SetPlayerInput(false);
    const float widest = View().Size();
    // With the game's time standing still, a held zoom has to go on all the same, so it cannot
    // rest on the scaled time of a frame.
    Time::Pause();
    for (int frame = 0; frame < 30; ++frame) player.Frames(), Zoom().PressHoldZoomIn();
    // 30 frames take 0.9 off the size, which is 0.03 a frame.
    EXPECT_NEAR(View().Size(), widest - 0.9f, 0.01f);
    // Half the view's extent added to the lowest corner of the bounds puts the view's own corner
    // right on it. Growing about its centre would push the view out, so zooming out has to move
    // the camera as well.
    View().Owner().SetPositionXY(Swipe().Bounds().min + View().HalfExtent());
    // 60 frames at the same pace would add 1.8, twice what was taken off, so the size has to stop
    // at its limit.
    for (int frame = 0; frame < 60; ++frame) player.Frames(), Zoom().PressHoldZoomOut();
    EXPECT_FLOAT_EQ(View().Size(), Zoom().orthoSizeMax);
    EXPECT_NEAR(View().View().min.x, Swipe().Bounds().min.x, 0.01f);
}

TEST_F(CameraPartsTest, ALayerScrollsByItsShareFromWhereItBegan) {
    auto& layer = Object::Create("Hills").AddComponent<ScrollingLayer>();
    layer.scrollingSpeed = 0.5f;
    layer.Owner().SetPositionXY({1, 2});
    // 4 at a speed of 0.5 moves the layer by 2, from x = 1 to 3, and y stays.
    layer.AddScrolling(4);
    EXPECT_EQ(layer.Owner().Position().XY(), Vector2(3, 2));
    // A total counts from where the layer began, not from where it is: 1 + 10 * 0.5 = 6, where
    // adding to the present place would give 8.
    layer.SetTotalOffset(10);
    EXPECT_EQ(layer.Owner().Position().XY(), Vector2(6, 2));
}

TEST_F(SmallPartsTest, ThePortraitWearsEachHatWithinTheScreen) {
    const Image& hat = player.Find<Image>("Portrait/Headroom/Hat");
    // Counting down ends with 0, no hat, after the others have been worn. So the last round also
    // shows that the hat goes off again and the crest comes back in its place.
    for (int type = static_cast<int>(EPlayerAccessoryHat::MaxCount) - 1; type >= 0; --type) {
        SaveManager::Instance()->SavePlayerAccessoryHat(static_cast<EPlayerAccessoryHat>(type));
        player.Frames();
        EXPECT_EQ(hat.IsOn(), type != 0);
        EXPECT_EQ(player.Find<Image>("Portrait/Window/Sitter/Crest").IsOn(), type == 0);
        EXPECT_LE(hat.Owner().ToWorld(hat.SpriteRect().max).y, Camera::Main()->View().max.y + 0.01f) << type;
    }
}
