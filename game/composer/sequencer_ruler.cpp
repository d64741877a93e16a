/*
 * Maps the song onto the strip and back: OnLateFrame turns the play position into a place for the
 * playhead, and OnDrag turns a finger's place into a play position. Both go through Song(), as
 * does Paint for the bar numbers, so the three agree when the song is wider than the strip or
 * shifted. One finger at a time holds the playhead, from OnPointerDown until LetGo.
 */
#include "game/composer/sequencer_ruler.h"

#include "engine/interface/pointer_event.h"
#include "engine/interface/text.h"
#include "game/composer/sequencer_transport.h"
#include "game/music/song/sequencer_manager.h"
#include "game/music/song/sequencer_play_progress.h"
#include "game/ui/popups/blockers.h"

COMPONENT(SequencerRuler, Graphic, numberLook, playhead, playline)

namespace {
// From the bar's line to the middle of its number. The first is clear of the resting playhead, the others stay in short bars.
constexpr float FirstInset = 54, LeastInset = 26;
}  // namespace

SequencerRuler::Span SequencerRuler::Song() const {
    const Span song = m_Song.value_or(Span{0, LocalRect().Width()});
    return {LocalRect().min.x + song.left, song.width};
}

void SequencerRuler::SetSong(float left, float width) { m_Song = {left, width}; }

void SequencerRuler::SetLineEnd(float worldY) {
    playline->SetHeight(std::max(playline->Owner().LocalPosition().y - playhead->ToLocal({0, worldY}).y, 0.f));
}

void SequencerRuler::OnLateFrame() {
    const float x = Song().left + Song().width * Clamp01(SequencerPlayProgress::Instance()->SongDeltaValue());
    playhead->SetActive(x > LocalRect().min.x - 1 && x < LocalRect().max.x + 1);
    playhead->SetLocalPositionXY({x, playhead->LocalPosition().y});
}

void SequencerRuler::Paint(Batch& batch, float) {
    const int bars = SequencerManager::Instance()->SongLength();
    const float y = numberLook->Owner().LocalPosition().y, barWidth = Song().width / float(bars);
    // Half a bar centres the number, within limits: a bar 80 wide gives 40, one 30 wide gives 26
    // and one 200 wide gives 54.
    const float laterInset = Clamp(barWidth / 2, LeastInset, FirstInset);
    for (int bar = 0; bar < bars; ++bar) {
        const float x = Song().left + barWidth * float(bar) + (bar == 0 ? FirstInset : laterInset);
        if (x < LocalRect().min.x + LeastInset / 2 || x > LocalRect().max.x - LeastInset / 2) continue;
        m_Numbers.Print(batch, Owner(), *numberLook, std::to_string(bar + 1), {.position = {x, y}});
    }
}

void SequencerRuler::OnPointerDown(const PointerEvent& event) {
    if (m_Finger) return;
    m_Finger = event.finger;
    BlockerMaskFront::Instance()->Show();
    SequencerTransport::Instance()->HoldPlayhead(true);
    OnDrag(event);
}

void SequencerRuler::OnDrag(const PointerEvent& event) {
    if (m_Finger != event.finger) return;
    // The finger is kept within the strip, not within the song. With a song from -700 that is 2000
    // wide, a finger at 300 gives 0.5.
    const float x = Clamp(event.PositionIn(Owner()).x, LocalRect().min.x, LocalRect().max.x);
    SequencerPlayProgress::Instance()->SetPlayheadLocation((x - Song().left) / Song().width);
}

void SequencerRuler::OnPointerUp(const PointerEvent& event) {
    if (m_Finger == event.finger) LetGo();
}

void SequencerRuler::LetGo() {
    // OnDisable comes here too, perhaps with no finger down or with the other two already gone.
    // The exchange makes each press release them just once.
    if (!std::exchange(m_Finger, std::nullopt)) return;
    if (const auto blocker = BlockerMaskFront::Instance()) blocker->Hide();
    if (const auto transport = SequencerTransport::Instance()) transport->HoldPlayhead(false);
}
