// The pupil's way with phrases: it hears the song and every block, and looks for the order in which they make the song.
#include "tests/driver/pupil_compose.h"

#include "engine/sound/audio.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/pieces/melody_object.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/snap_controller.h"
#include "game/ui/behaviours/params.h"
#include "game/ui/behaviours/place.h"
#include "tests/driver/pupil.h"

namespace {

// ListenTo gives up once this many taps in a row have started nothing.
constexpr int MostTaps = 12;

struct Phrase {
    NoteObject* block = nullptr;
    HeardTune tune = {};
    double rest = 0, length = 0;  // seconds before its first note, and all in all
};

// Either the slot is set and the search picks a phrase for it, or it is null and the phrase in
// fixed is the only candidate.
struct Place {
    SnapController* slot = nullptr;  // none: its phrase stands fixed
    Phrase fixed = {};
};

// Taps until the block begins to play, then times it from that moment to its end. If it starts at
// 10.0, sounds first at 10.5 and ends at 12.0, its rest is 0.5 and its length 2.0.
Phrase ListenTo(Pupil& pupil, NoteObject& block) {
    MelodyObject& phrase = *As<MelodyObject>(&block);
    for (int taps = 0; taps < MostTaps; ++taps) {
        const Vector2 pixel = pupil.Reach(block.Owner());
        // The mark comes after Reach, which may spend time on dragging the view, and before the
        // tap, so that the first note is counted.
        const size_t mark = Pupil::SoundMark();
        pupil.player.TapAt(pixel);
        if (phrase.IsPlaying()) {
            const double start = Audio::Time();
            pupil.Await("the end of a phrase", [&] { return !phrase.IsPlaying(); });
            const HeardTune tune = Pupil::HeardSince(mark);
            return {&block, tune, tune.empty() ? 0 : tune.front().time - start, Audio::Time() - start};
        }
        pupil.Wait(1);
    }
    Pupil::GiveUp(Join(block.Owner().Name(), " doesn't answer a tap"));
}

// Compares times relative to each first note, so a phrase heard at 1.0 and 1.5 fits a song that
// has the same notes at 4.0 and 4.5. An empty phrase fits nowhere.
bool BeginsWith(std::span<const HeardSound> song, const HeardTune& phrase) {
    if (phrase.empty() || phrase.size() > song.size()) return false;
    for (size_t note = 0; note < phrase.size(); ++note) {
        const double shift = (song[note].time - song[0].time) - (phrase[note].time - phrase[0].time);
        if (song[note] != phrase[note] || song[note].length != phrase[note].length || std::abs(shift) > 0.01) return false;
    }
    return true;
}

// Of all orders that give the notes of the song, the one in which each phrase begins where the last has ended.
struct Arrangement {
    // These are references, and the order holds pointers into places and phrases, so none of the
    // containers may change while the search runs.
    const HeardTune& song;
    const std::vector<Place>& places;
    const std::vector<Phrase>& phrases;
    std::vector<const Phrase*> order = {}, best = {};
    double leastGaps = INFINITY;

    // Fills one place for each level of the recursion. The note is the index of the first song
    // note not yet covered, end the song time at which the last phrase stops, and gaps the sum of
    // all mismatches so far.
    void Continue(size_t note = 0, double end = 0, double gaps = 0) {
        if (order.size() == places.size()) {
            // An order that leaves notes over is dropped. Of equal sums the first one found stays.
            if (note == song.size() && gaps < leastGaps) best = order, leastGaps = gaps;
            return;
        }
        const Place& place = places[order.size()];
        if (!place.slot) return Add(place.fixed, note, end, gaps);
        for (const Phrase& phrase : phrases) {
            // Compares addresses, not tunes, so two blocks that sound alike can both be used, but
            // neither twice.
            if (std::ranges::count(order, &phrase) == 0) Add(phrase, note, end, gaps);
        }
    }

    void Add(const Phrase& phrase, size_t note, double end, double gaps) {
        // This also guards the next line: an empty tune or a song that is used up fails here, so
        // the index is in range.
        if (!BeginsWith(std::span(song).subspan(note), phrase.tune)) return;
        // Where the phrase must begin for its first note to fall on this one. With the note at 6.5
        // and a rest of 0.5 it begins at 6.0; if the last phrase ended at 5.75, the gap grows by
        // 0.25.
        const double start = song[note].time - phrase.rest;
        // The first phrase follows nothing, so its start costs nothing.
        if (!order.empty()) gaps += std::abs(start - end);
        order.push_back(&phrase);
        Continue(note + phrase.tune.size(), start + phrase.length, gaps);
        order.pop_back();
    }
};

void PlacePhrases(Pupil& pupil) {
    const HeardTune song = pupil.ListenToCreature();
    std::vector<Place> places;
    for (const Ref<Object>& step : Pupil::Puzzle().SongNoteStepObjects()) {
        SnapController* slot = step->Get<SnapController>();
        // A slot that isn't confirmed counts as open even with a block in it. A confirmed one is
        // heard through the block that it holds.
        if (slot && !slot->NoteAnswerConfirmed()) {
            places.push_back({.slot = slot});
        } else if (const auto fixed = (slot ? slot->currentlySnapped : step)->Get<MelodyObject>()) {
            places.push_back({.fixed = ListenTo(pupil, *fixed)});
        }
    }
    std::vector<Phrase> phrases;
    // The list must be complete before the search begins, as a later push_back could move the
    // phrases that the order points to.
    for (NoteObject* block : Pupil::LooseBlocks()) phrases.push_back(ListenTo(pupil, *block));
    Arrangement arrangement{song, places, phrases};
    arrangement.Continue();
    if (arrangement.best.empty()) Pupil::GiveUp("the phrases make the song in no order");

    // Twice, since carrying one may knock another out.
    for (int round = 0; round < 2; ++round) {
        for (size_t index = 0; index < places.size(); ++index) {
            if (places[index].slot) pupil.PutInto(*arrangement.best[index]->block, *places[index].slot);
        }
    }
}

void PlaceAskedPhrase(Pupil& pupil) {
    const HeardTune asked = pupil.ListenToCreature();
    for (NoteObject* block : Pupil::LooseBlocks()) {
        const HeardTune phrase = ListenTo(pupil, *block).tune;
        // Equal sizes turn the test for a beginning into one for the whole phrase.
        if (phrase.size() == asked.size() && BeginsWith(asked, phrase))
            return pupil.PutInto(*block, *NotNone(Pupil::Puzzle().CurrentSnapToSolve()));
    }
    Pupil::GiveUp("no block plays the phrase that is asked for");
}

const PupilWayRow compositions({ELevelType::Compose, PlacePhrases});

}  // namespace

// Has one turn for each slot of the song, and checks the mode anew before each, so the rest is
// solved in one go as soon as the mode is off.
void SolvePhraseByPhrase(Pupil& pupil) {
    for (size_t left = Pupil::Puzzle().SongSnapControllers().size(); left > 0; --left) {
        if (!Pupil::Puzzle().IsOneByOneModeActivated()) return pupil.SolvePuzzle();  // a forced one ends with the first phrase
        PlaceAskedPhrase(pupil);
        pupil.SendBird();
        if (pupil.WaitForVerdict()) return;
    }
    Pupil::GiveUp("a phrase wasn't taken");
}
