/*
 * Fills compose puzzles with wrong phrases, drawn by chance after the phrases of their solutions.
 * CreateExtraMelodies hands each such puzzle to AddDecoys, which gets one tune at a time from
 * DrawNewDecoy; that calls CreateRandomMelody until a tune is new to the puzzle. The notes to draw
 * from lie in the shared PuzzleExtraNoteManager, so it must be activated for a template before
 * DrawGroup and DrawLength use it.
 */
#include "game/puzzle/engine/level/decoy_melodies.h"

#include "engine/time/random.h"
#include "game/core/context/game_controller.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/theory/note_manager.h"
#include "game/puzzle/engine/music/track_laying.h"
#include "game/puzzle/engine/records/puzzle_data_utils.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"
#include "game/puzzle/pieces/puzzle_extra_note_manager.h"

using TrackLaying::Columns;

namespace {
constexpr int PoolSize = 24, MostRedraws = 50, MostAttempts = 20;
constexpr float Quarter = 1, Eighth = 0.5f, Sixteenth = 0.25f;

PerRun<int> randomMelodyCount;

struct Recipe {
    const MelodyData& model;
    int gridCount = 0;
    size_t keptGroups = 0;
    bool hasRests = false;
};

NoteGroup DrawGroup(const Recipe& recipe) {
    const PuzzleExtraNoteManager& extras = *PuzzleExtraNoteManager::Instance();
    const std::vector<Note>& pool = extras.SelectedAdditionalNotes();
    const int restChance = TunerPuzzles::Instance()->phrasePuzzleExtraMelodyEmptyNoteProbability;
    // An empty pool gives a rest even for drums or for a template without rests, as there is
    // nothing to choose from.
    if (pool.empty() || (recipe.hasRests && Random::Int(0, 101) <= restChance)) return {{Note::Z}};
    return extras.SelectAdditionalNoteGroup(Random::OneOf(pool));
}

// Gives a length that fits the room, counted in sixteenths. With 3 left, a quarter is too long and
// becomes an eighth or a sixteenth by chance; with 1 left, only a sixteenth fits. A length of 0 or
// less is replaced too, or the room in DrawNotes would never shrink.
float DrawLength(int room) {
    const float length = PuzzleExtraNoteManager::Instance()->SelectAdditionalNoteLength();
    if (length > 0 && Columns(length) <= room) return length;
    return length == Quarter && Columns(Eighth) <= room && Random::Int(0, 2) == 1 ? Eighth : Sixteenth;
}

void DrawNotes(MelodyData& melody, const Recipe& recipe) {
    std::vector<NoteGroup> groups;
    std::vector<float> lengths;
    for (int room = recipe.gridCount; room > 0;) {
        const size_t index = groups.size();
        const bool isKept = index < recipe.keptGroups;
        const NoteGroup group = isKept ? recipe.model.Notes().at(index) : DrawGroup(recipe);
        const float length = isKept ? recipe.model.LengthMultiplier().at(index) : DrawLength(room);
        // Only a kept length can be too long, since DrawLength minds the room. The melody then
        // ends short of the grid.
        if (Columns(length) > room) break;
        groups.push_back(group);
        lengths.push_back(length);
        room -= Columns(length);
    }
    melody.notes = NoteManager::GetTextNoteGroups(groups);
    melody.length = NoteManager::GetTextNoteLength(lengths);
}

bool IsSameTune(const MelodyData& a, const MelodyData& b) { return a.notes == b.notes && a.length == b.length; }

std::optional<MelodyData> DrawNewDecoy(EInstrumentCategory category, const MelodyData& model,
                                       const std::vector<MelodyData>& taken, bool isSimilar) {
    for (int attempt = 0; attempt < MostAttempts; ++attempt) {
        MelodyData decoy = DecoyMelodies::CreateRandomMelody(category, model, Columns(model), isSimilar);
        // CreateRandomMelody has by then drawn 50 times to get away from the model, so further
        // attempts are given up.
        if (IsSameTune(decoy, model)) break;
        if (std::ranges::none_of(taken, [&](const MelodyData& other) { return IsSameTune(decoy, other); })) return decoy;
    }
    return std::nullopt;
}

void AddDecoys(PuzzleComposeData& puzzle, int& nextId) {
    SongDataManager& songs = *SongDataManager::Instance();
    GameController::Instance()->currentPuzzleInstrument = puzzle.instrument;
    std::vector<const MelodyData*> models;
    // No decoy may sound like any phrase of the solution, or a child who hears right would be told wrong.
    std::vector<MelodyData> taken;
    for (const int id : PuzzleDataUtils::GetComposePuzzleSolutionMelodyID(puzzle)) {
        const MelodyData* model = id == -1 ? nullptr : songs.GetMelodyWithID(id);
        if (model && std::ranges::count(models, model) == 0) taken.push_back(*models.emplace_back(model));
    }

    const EInstrumentCategory category = InstrumentManager::GetInstrumentCategory(puzzle.instrument);
    // Twice the minimum for each phrase, since similar and free decoys take turns. With 2 phrases
    // and a minimum of 3 there are 12 passes: 6 for each phrase, 3 of each kind. Without models
    // there are no passes, so nothing is divided by their count of 0.
    const size_t passes = 2 * models.size() * TunerPuzzles::Instance()->PhrasePuzzleUniqueMelodiesMin();
    puzzle.extraMelodies.clear();
    for (size_t pass = 0; pass < passes; ++pass) {
        const size_t phrase = pass % models.size(), round = pass / models.size();
        const bool isSimilar = (phrase + round) % 2 == 1;  // in turns, for each phrase and from one to the next
        std::optional<MelodyData> decoy = DrawNewDecoy(category, *models[phrase], taken, isSimilar);
        if (!decoy) continue;
        // The id is taken only for a decoy that was found, so a failed pass leaves no gap in the
        // numbers.
        decoy->melodyId = std::to_string(puzzle.extraMelodies.emplace_back(nextId++));
        decoy->melodyType = Enum::Name(EMelodyType::Melody);
        decoy->Init();
        songs.AddMySongMelody(taken.emplace_back(std::move(*decoy)));
    }
}
}  // namespace

MelodyData DecoyMelodies::CreateRandomMelody(EInstrumentCategory instrumentCategory, const MelodyData& templateMelody,
                                             int melodyGridCount, bool isEnabledSimilarMelody) {
    MelodyData melody;
    melody.isExtraMelodySimilarToSolution = isEnabledSimilarMelody;
    melody.templateMelodyId = templateMelody.MelodyId();
    melody.melodyName = Join("RandomMelody_", ++*randomMelodyCount);

    const bool isDrums = instrumentCategory == EInstrumentCategory::Drums;
    const std::vector<NoteGroup>& groups = templateMelody.Notes();
    const PuzzleExtraNoteManager::Model model{groups, templateMelody.LengthMultiplier(), true};
    if (isDrums) {
        PuzzleExtraNoteManager::Instance()->ActivateRhythm(model, PoolSize);
    } else {
        PuzzleExtraNoteManager::Instance()->ActivateMelody(model, PoolSize);
    }

    const float similarity =
        TunerPuzzles::Instance()->PhrasePuzzleExtraMelodySimilarity(SongDataManager::GetCurrentSongDifficulty());
    // The similarity is a percentage of the template's groups, rounded down: 50 percent of 7
    // groups keeps the first 3.
    const Recipe recipe{.model = templateMelody,
                        .gridCount = melodyGridCount,
                        .keptGroups = isEnabledSimilarMelody ? static_cast<size_t>(similarity / 100 * groups.size()) : 0,
                        .hasRests = !isDrums && std::ranges::any_of(groups, &NoteGroup::IsRest)};
    // The first draw is forced, because the notes of a new melody are still empty and differ from
    // the template already. Only notes are compared, so the same notes with other lengths are
    // drawn again.
    for (int draw = 0; draw == 0 || (draw < MostRedraws && melody.notes == templateMelody.notes); ++draw)
        DrawNotes(melody, recipe);
    return melody;
}

void DecoyMelodies::CreateExtraMelodies(std::span<PuzzleData* const> puzzles) {
    // One counter runs through all the puzzles of the level, so no two of them share a decoy's id.
    int nextId = MelodyData::FirstDecoyId;
    for (PuzzleData* puzzle : puzzles) {
        if (auto* compose = dynamic_cast<PuzzleComposeData*>(puzzle)) AddDecoys(*compose, nextId);
    }
}
