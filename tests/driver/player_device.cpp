/*
 * Feeds fingers, keys and changes of the device into the running engine. An input is handed over
 * first and a frame run after it, so the game has seen it when the call returns. Changes to
 * screen, clock and zone also go into the settings, which carry them to the next run and allow
 * them while no engine runs.
 */
#include <sys/resource.h>

#include <csignal>

#include "engine/data/unicode.h"
#include "engine/device/application.h"
#include "engine/device/screen.h"
#include "tests/driver/player.h"

void Player::Press(Vector2 pixel, int finger) {
    InputFeed::FingerDown(finger, pixel);
    Frames();
}

void Player::Move(Vector2 pixel, int finger, int frames) { MoveTogether({{finger, pixel}}, frames); }

void Player::MoveTogether(const std::map<int, Vector2>& pixelOfFinger, int frames) {
    std::map<int, Vector2> starts;
    for (const auto& [finger, pixel] : pixelOfFinger) {
        const auto start = InputFeed::FingerPosition(finger);
        if (!start) throw std::runtime_error(Join("finger ", finger, " is not on the screen"));
        starts[finger] = *start;
    }
    // In 4 frames the shares left are 0.75, 0.5, 0.25 and 0, so the last frame ends exactly on the
    // target. With 0 frames nothing moves.
    for (int left = frames - 1; left >= 0; --left) {
        const float shareLeft = static_cast<float>(left) / static_cast<float>(frames);
        // All fingers are moved before the frame runs, so the game sees them move together.
        for (const auto& [finger, pixel] : pixelOfFinger) InputFeed::FingerMove(finger, Lerp(pixel, starts[finger], shareLeft));
        Frames();
    }
}

void Player::Lift(int finger) {
    InputFeed::FingerUp(finger);
    Frames();
}

void Player::TapAt(Vector2 pixel) {
    Press(pixel);
    Lift();
}

void Player::Swipe(Vector2 from, Vector2 to, int frames) {
    Press(from);
    Move(to, 0, frames);
    // Lifted straight after the last move, without a rest.
    Lift();
}

void Player::TurnWheel(Vector2 pixel, float notches) {
    // The mouse goes there first, so that the wheel turns over that place.
    InputFeed::MouseMove(pixel);
    InputFeed::Wheel(notches);
    Frames();
}

void Player::PressKey(EKey key) {
    // Down and up get a frame each, or the game might see no press.
    for (const bool isDown : {true, false}) {
        InputFeed::Key(key, isDown);
        Frames();
    }
}

void Player::TypeText(std::string_view text) {
    // Goes by whole letters, not bytes, so one such as "ä" arrives in one piece.
    for (const char32_t letter : Unicode::Decode(text)) {
        InputFeed::Text(Unicode::Encode(letter));
        Frames();
    }
}

void Player::SetScreen(int width, int height, float dpi) {
    std::tie(settings.screenWidth, settings.screenHeight, settings.dpi) = std::tie(width, height, dpi);
    if (m_Engine) Screen::Set(width, height, dpi);
}

void Player::SetClock(DateTime utc) {
    settings.utcTicks = utc.ticks;
    if (!m_Engine) return;
    Clock::Set(utc);
    Clock::BeginFrame();
}

void Player::SetZone(std::string_view zone) {
    settings.zone = zone;
    if (m_Engine) Clock::SetZone(zone);
}

void Player::StayAway(TimeSpan time) {
    if (!m_Engine) return SetClock(DateTime{settings.utcTicks} + time);
    // The game pauses at the old time and resumes at the new one; the clock has to move in
    // between.
    Pause();
    settings.utcTicks = (Clock::UtcNow() + time).ticks;
    Clock::Set({settings.utcTicks});  // which nobody reads before the game is back
    Resume();
}

void Player::Pause() { Application::SetPaused(true); }
void Player::Resume() { Application::SetPaused(false); }

void Player::Quit() {
    Application::Quit();
    // Quit only asks; this carries it out without another frame.
    Application::QuitIfAsked();
    StopEngine();
}

FullDisk::FullDisk(size_t roomForEachFile) {
    rlimit limit{};
    getrlimit(RLIMIT_FSIZE, &limit);
    // Only the soft limit changes. The hard one stays, which is what lets the destructor raise the
    // soft one again.
    m_LimitBefore = std::exchange(limit.rlim_cur, roomForEachFile);
    std::fflush(nullptr);  // the test's own output may be going to a file
    // Otherwise the signal would end the process at the first write beyond the limit; ignored, the
    // write fails with an error. It stays ignored afterwards.
    std::signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &limit);
}

FullDisk::~FullDisk() {
    rlimit limit{};
    getrlimit(RLIMIT_FSIZE, &limit);
    limit.rlim_cur = m_LimitBefore;
    setrlimit(RLIMIT_FSIZE, &limit);
}
