// The pupil's way with phrases: it hears the song and every block, and looks for the order in which they make the song.
#include "tests/driver/pupil_compose.h"

#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/pieces/melody_object.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/snap_controller.h"
#include "game/ui/behaviours/params.h"
#include "game/ui/behaviours/place.h"
#include "tests/driver/pupil.h"

namespace {

constexpr int MostTaps = 12;

struct Phrase {
    NoteObject* block;
    HeardTune tune;
};

struct Place {
    SnapController* slot = nullptr;  // none: its phrase stands fixed
    HeardTune fixedTune = {};
    const Phrase* choice = nullptr;
};

HeardTune ListenTo(Pupil& pupil, MelodyObject& block) {
    for (int taps = 0; taps < MostTaps; ++taps) {
        const Vector2 pixel = pupil.Reach(block.Owner());
        const size_t mark = Pupil::SoundMark();
        pupil.player.TapAt(pixel);
        if (block.IsPlaying()) {
            pupil.Await("the end of a phrase", [&] { return !block.IsPlaying(); });
            return Pupil::HeardSince(mark);
        }
        pupil.Wait(1);
    }
    Pupil::GiveUp(Join(block.Owner().Name(), " doesn't answer a tap"));
}

bool BeginsWith(std::span<const HeardSound> song, const HeardTune& phrase) {
    if (phrase.size() > song.size()) return false;
    for (size_t note = 0; note < phrase.size(); ++note) {
        const double shift = (song[note].time - song[0].time) - (phrase[note].time - phrase[0].time);
        if (song[note] != phrase[note] || song[note].length != phrase[note].length || std::abs(shift) > 0.01) return false;
    }
    return true;
}

bool Arrange(std::span<const HeardSound> song, std::span<Place> places, std::span<Phrase> phrases) {
    if (places.empty()) return song.empty();
    Place& place = places.front();
    if (!place.slot)
        return BeginsWith(song, place.fixedTune) && Arrange(song.subspan(place.fixedTune.size()), places.subspan(1), phrases);
    for (Phrase& phrase : phrases) {
        if (!BeginsWith(song, phrase.tune)) continue;
        std::swap(phrase, phrases.front());
        place.choice = &phrases.front();
        if (Arrange(song.subspan(place.choice->tune.size()), places.subspan(1), phrases.subspan(1))) return true;
        std::swap(phrase, phrases.front());
    }
    return false;
}

void PlacePhrases(Pupil& pupil) {
    const HeardTune song = pupil.ListenToCreature();
    std::vector<Place> places;
    for (const Ref<Object>& step : Pupil::Puzzle().SongNoteStepObjects()) {
        SnapController* slot = step->Get<SnapController>();
        if (slot && !slot->NoteAnswerConfirmed()) {
            places.push_back({.slot = slot});
        } else if (const auto fixed = (slot ? slot->currentlySnapped : step)->Get<MelodyObject>()) {
            places.push_back({.fixedTune = ListenTo(pupil, *fixed)});
        }
    }
    std::vector<Phrase> phrases;
    for (NoteObject* block : Pupil::LooseBlocks()) phrases.push_back({block, ListenTo(pupil, *As<MelodyObject>(block))});
    if (!Arrange(song, places, phrases)) Pupil::GiveUp("the phrases make the song in no order");

    // Twice, since carrying one may knock another out.
    for (int round = 0; round < 2; ++round) {
        for (const Place& place : places) {
            if (place.slot) pupil.PutInto(*place.choice->block, *place.slot);
        }
    }
}

void PlaceAskedPhrase(Pupil& pupil) {
    const HeardTune asked = pupil.ListenToCreature();
    for (NoteObject* block : Pupil::LooseBlocks()) {
        const HeardTune phrase = ListenTo(pupil, *As<MelodyObject>(block));
        if (phrase.size() == asked.size() && BeginsWith(asked, phrase))
            return pupil.PutInto(*block, *NotNone(Pupil::Puzzle().CurrentSnapToSolve()));
    }
    Pupil::GiveUp("no block plays the phrase that is asked for");
}

const PupilWayRow compositions({ELevelType::Compose, PlacePhrases});

}  // namespace

void SolvePhraseByPhrase(Pupil& pupil) {
    for (size_t left = Pupil::Puzzle().SongSnapControllers().size(); left > 0; --left) {
        if (!Pupil::Puzzle().IsOneByOneModeActivated()) return pupil.SolvePuzzle();  // a forced one ends with the first phrase
        PlaceAskedPhrase(pupil);
        pupil.SendBird();
        if (pupil.WaitForVerdict()) return;
    }
    Pupil::GiveUp("a phrase wasn't taken");
}
