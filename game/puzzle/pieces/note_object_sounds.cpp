/*
 * Decides when a note block sounds and with which instrument. Taps and contacts go through
 * PlayAtVolume, which respects muting, while shots call PlayNoteSound directly; there a joker gets
 * its own instrument and other blocks get the puzzle's. OnContactBegin is a chain of gates: the
 * intro sound first, then the ignore flag and the bird, then a cooldown for each layer, and last
 * the kind of thing touched. Apart from all this, LightUp answers scheduled notes with particles,
 * a highlight and sometimes a firework.
 */
#include "engine/drawing/camera.h"
#include "engine/physics/physics.h"
#include "game/analytics/puzzle_analytics.h"
#include "game/core/assets/cache_puzzle_effects.h"
#include "game/core/context/layer_utils.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/sound/audio_behaviours.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/instruments/note_echoes.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/puzzle_kind.h"
#include "game/puzzle/pieces/unstable_chord_controller.h"
#include "game/puzzle/screen/puzzle_controls.h"
#include "game/puzzle/screen/puzzle_screen_controller.h"
#include "game/puzzle/types/bird/birdie_base_controller.h"
#include "game/puzzle/types/bird/birdie_controller.h"
#include "game/puzzle/types/interval/interval_animal_controller.h"
#include "game/puzzle/types/melody/dictation_creature_controller.h"

namespace {
constexpr std::string_view JokerInstrument = "Special_Joker_Notes";
// Added to Note::C1 when played: row 4 holds 7, so that joker sounds at C1 + 7.
constexpr std::array JokerValues{0, 2, 4, 5, 7, 9};  // by row
constexpr int JokerEffectCount = 3;
constexpr int IntroSteps = 3;  // after its first contact

// The answer's track sounds then, and no block by itself.
bool IsBirdPlayingTheAnswer() {
    const auto bird = BirdieController::Instance();
    return bird && !bird->IsReady() &&
           !IsPuzzleKind(ELevelType::Interval, ELevelType::Chord, ELevelType::Empty, ELevelType::Bonus);
}

template <class Creature>
bool IsPlaying() {
    return Creature::Instance() && Creature::Instance()->IsPlayingDictation();
}

// ---- What a scheduled note lights up, here and on the other screens that have these effects

void ShowParticles(Vector3 position) {
    const auto effects = SceneLauncher::IsConcert() ? nullptr : CachePuzzleEffects::Instance();
    if (!effects) return;
    const auto bird = SceneLauncher::IsPuzzle() ? BirdieBaseController::Instance() : nullptr;
    effects->ShowEffect(bird && bird->IsActive() ? EffectType::NoteBlockJump : EffectType::Notes, position);
}

// While the answer of a song's or a practice run's last level is played.
bool IsFireworkTime() {
    const auto screen = SceneLauncher::IsPuzzle() ? PuzzleScreenController::Instance() : nullptr;
    if (!screen || !screen->IsPuzzleAnswerFirework()) return false;
    const GameController& game = *GameController::Instance();
    // A practice run has no last map level to go by, so its Compose level stands for the end.
    if (SongDataManager::Instance()->IsCurrentlyPracticeMode()) return game.currentLevelType == ELevelType::Compose;
    return game.isLastMapLevelSelected;
}

// The two conditions are independent: a null target shows no particles and no highlight, yet can
// still set off the firework.
void LightUp(Object* target) {
    if (target) {
        ShowParticles(target->Position());
        if (const auto block = target->Get<NoteObject>()) block->HighlightSprite();
    }
    if (IsFireworkTime() && Camera::Main()) Camera::Main()->Owner().Send("ShowBackgroundFirework");
}

// LightUp is local to this file, so handing it over here, during static initialisation, is its one
// way out to callers.
const NoteEchoRow echo({.show = LightUp});
}  // namespace

// Zero volume or muting drops the highlight together with the sound, so a block never lights up
// silently through here.
void NoteObject::PlayAtVolume(float volume) {
    if (volume <= 0 || isMuted) return;
    PlayNoteSound(volume);
    HighlightSprite();
}

void NoteObject::PlayNoteSound(float volume) {
    InstrumentManager& instruments = *InstrumentManager::Instance();
    if (SoundsAsJoker()) return instruments.PlayUnstable(JokerInstrument, Note::C1 + m_JokerNoteValue, NoteLength(), volume);
    instruments.PlayMultiple(GameController::Instance()->currentPuzzleInstrument, noteGroup, NoteLength(), volume);
}

// Skips PlayAtVolume, so a shot sounds even from a muted block, and without the highlight.
void NoteObject::PlayShootNote() {
    if (IsPlayingDictation()) return;
    ShowNoteBlockTapEffect();
    PlayNoteSound();
}

void NoteObject::ShowNoteBlockTapEffect() {
    const auto effects = CachePuzzleEffects::Instance();
    if (!effects || !isPuzzleNoteBlock || m_IsEmptyNote) return;
    if (!SoundsAsJoker()) return effects->ShowEffect(EffectType::Notes, Owner().Position(), Owner().Rotation(), {1, 1, 1});
    effects->ShowEffect(EffectType::JokerNoteRippleSlim, Owner().Position());
    for (int count = 0; count < JokerEffectCount; ++count) effects->ShowEffect(EffectType::WrongAnswer, Owner().Position());
}

bool NoteObject::IsPlayingDictation() {
    return IsPlaying<DictationCreatureController>() || IsPlaying<IntervalAnimalController>();
}

void NoteObject::StopDictation() {
    if (IsPlaying<DictationCreatureController>()) DictationCreatureController::Instance()->StopDictation();
    if (IsPlaying<IntervalAnimalController>()) IntervalAnimalController::Instance()->StopDictation();
}

// ---- Jokers

void NoteObject::SetAsJokerNote() {
    PuzzleBaseController& builder = *PuzzleBaseController::Instance();
    // The count lives in the builder and is shared by the puzzle's blocks. With a maximum of 2 and
    // a count of 2 the block stays an ordinary note.
    if (builder.JokerNoteCount() >= TunerPuzzles::Instance()->GetJokerNoteMaxCount(GameController::Instance()->mapSongDifficulty))
        return;
    SetJokerNoteValue();
    builder.SetJokerNoteCount(builder.JokerNoteCount() + 1);
    m_IsJokerNote = true;
}

void NoteObject::SetJokerNoteValue() {
    const int row = Random::Int(0, InstrumentManager::Instance()->GetNoteCount(JokerInstrument));
    // The instrument may have more notes than the table has rows: row 6 is past the six values and
    // falls back to 0, the same pitch as row 0.
    m_JokerNoteValue = row < std::ssize(JokerValues) ? JokerValues.at(row) : 0;
}

// Until the puzzle has started, a joker sounds and looks like the note it replaces, since both the
// sound and the tap effect ask here.
bool NoteObject::SoundsAsJoker() const {
    return m_IsJokerNote && PuzzleBaseController::Instance() && PuzzleBaseController::Instance()->IsPuzzleStarted();
}

// ---- Fingers

void NoteObject::OnColliderTouchDown(Object*) {
    if (m_IsDisabled) return;
    // A tap on an unstable chord ends its countdown at once instead of waiting for it.
    if (const auto unstable = Get<UnstableChordController>()) unstable->OnFinishCountdown();
    GameController::Instance()->isPuzzleNoteTapEnabled = true;
    PlayTapSound();
    WaterBlockInteraction();
    ShowNoteBlockTapEffect();
    PuzzleAnalytics::Instance()->AddNoteTap();
}

// The dictation stops and the tempo button comes back even where tap sounds are disabled, so these
// steps must stay ahead of that check.
void NoteObject::PlayTapSound() {
    StopDictation();
    PuzzleControls::EnableTempoButton(true);
    if (isDisableTapSound) return;
    // Lifts the mute for this one sound, as PlayAtVolume would otherwise return early, and then
    // puts the old value back.
    const bool wasMuted = std::exchange(isMuted, false);
    PlayAtVolume(tapVolume);
    isMuted = wasMuted;
}

// ---- Contacts

void NoteObject::OnContactBegin(const Contact& contact) {
    const LayerUtils::LayerIds& ids = LayerUtils::Ids();
    const Layer layer = contact.OtherObject().PhysicsLayer();
    // Comes before the ignore flag and the bird check, so neither can silence the intro. The flag
    // stays set for IntroSteps more, so further contacts in that time also end here; the cooldown
    // set now counts once the normal path takes over.
    if (isIntroCollisionSound) {
        if (layer != ids.collider && !contact.OtherObject().Get<NoteObject>()) return;  // on a rest or a held block, too
        Play();
        CoolDown(layer);
        EndIntroCollisions();
        return;
    }
    if (isIgnoreCollision || IsBirdPlayingTheAnswer()) return;
    // Must precede the cooldown check: the cooldown only spares the ear, and the held block has to
    // be dealt with on contacts that make no sound, too.
    StandUpToHeldBlock(contact);
    if (IsCoolingDown(layer)) return;

    if (layer == ids.player && !IsPuzzleKind(ELevelType::Interval)) {
        Play();
        CoolDown(layer);
    } else if (layer == ids.note && enableNoteCollisionSounds) {
        const auto other = contact.OtherObject().Get<NoteObject>();
        // A block still in its intro sounds by itself on touching a note, so this one keeps quiet
        // rather than doubling it.
        if (!other || !other->isIntroCollisionSound) PlayContactSound(contact);
    } else if (layer == ids.collider && enableGroundCollisionSounds) {
        PlayContactSound(contact);
    }
}

// The volume follows the speed of the impact. An empty note makes no sound but still starts the
// cooldown, whereas a contact during a dictation leaves the cooldowns untouched.
void NoteObject::PlayContactSound(const Contact& contact) {
    if (IsPlayingDictation()) return;
    if (!m_IsEmptyNote) PlayAtVolume(AudioUtils::GetCollisionVolume(contact.relativeVelocity.Length()));
    CoolDown(contact.OtherObject().PhysicsLayer());
}

// Cooldowns are kept by layer, so a block that has just hit the ground can still sound against
// another note.
bool NoteObject::IsCoolingDown(Layer layer) const {
    return std::ranges::any_of(m_Cooldowns,
                               [&](Cooldown cooldown) { return cooldown.layer == layer && cooldown.end > Time::GameUnits(); });
}

void NoteObject::CoolDown(Layer layer) {
    // Dropping the old entry first keeps at most one for each layer, so the list can't grow with
    // the number of contacts.
    std::erase_if(m_Cooldowns, [&](Cooldown cooldown) { return cooldown.layer == layer; });
    m_Cooldowns.push_back({layer, Time::GameUnits() + Time::ToUnits(cooldownTime)});
}

Routine NoteObject::EndIntroCollisions() {
    co_await Steps(IntroSteps);
    isIntroCollisionSound = false;
}
