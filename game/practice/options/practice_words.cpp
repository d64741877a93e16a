// The options as texts: on the screen, in the save, and in what the backend sends.

#include "engine/data/content.h"
#include "engine/data/numbers.h"
#include "game/core/save/save_manager.h"
#include "game/core/util/text_utils.h"
#include "game/music/theory/note_manager.h"
#include "game/practice/options/practice_options.h"
#include "game/types/instrument_type.h"

// These names are also the keys under which GetScaleNoteTypeDescription finds its texts, so a
// renamed one needs its entry in the content renamed too.
ENUM(EScaleNoteType, SingleNote, Interval_3, Interval_5, Chord_Triad, MaxCount)

namespace {
// Gives `otherwise` when the list has no text under the key. The result is a copy, because `word`
// is gone once the function returns.
std::string Word(std::string_view list, std::string_view key, std::string_view otherwise = "") {
    const Json word = Content::Value(Join("practice/PracticeModeManager/", list))[key];
    return std::string(word.IsText() ? word.Text() : otherwise);
}

std::string RandomWord() { return Content::Text("practice/PracticeModeManager/Random Preset"); }

// `found` must come from a search in this same list: a hit on the third entry gives 2, a miss
// gives RandomChoice.
int IndexIn(const auto& list, auto found) { return found == list.end() ? RandomChoice : static_cast<int>(found - list.begin()); }

int NumberOr(std::string_view text, int otherwise) { return Numbers::ParseInt(text).value_or(otherwise); }
}  // namespace

// ---- The save

void PracticeOptions::ResetCurrentValues() {
    // Whatever was chosen but not saved is lost here, which is why a reconnection can use this
    // method to go back to the saved options.
    const SaveManager& save = *SaveManager::Instance();
    m_GameType = GetGameType(save.GetPracticeTheme());
    m_Difficulty = GetDifficulty(save.GetPracticeDifficulty());
    // An unknown or missing name falls back to Major here, and to Z for the key below.
    m_ScaleType = Enum::Find<ScaleType>(save.GetPracticeScaleType()).value_or(ScaleType::Major);
    m_ScaleKey = Enum::Find<Note>(save.GetPracticeScaleKey()).value_or(Note::Z);
    m_TimeSignature = GetTimeSignature(save.GetPracticeTimeSignature());
    m_Instrument = Enum::Parse<EInstrumentType>(save.GetPracticeInstrument());
    m_Tempo = Numbers::ParseFloat(TextUtils::SanitizeDecimalNumber(save.GetPracticeTempo())).value_or(defaultTempo);

    const bool isFirstVisit = save.GetPracticeScaleType().empty();  // begins with the shortest scale
    // Without a readable amount, a first visit starts from 0 and a later one from the longest
    // scale of the current tables, by default 13 on Medium and 8 on Hard.
    m_ScaleNoteAmount = NumberOr(save.GetPracticeScaleNoteAmount(), isFirstVisit ? 0 : CurrentTables().scaleNoteAmountMax);
    // The save holds the number of the type and not its name, so the enumerators must keep their
    // values or older saves would mean another type.
    m_ScaleNoteType = static_cast<EScaleNoteType>(NumberOr(save.GetPracticeScaleNoteType(), 0));
    m_MelodyPattern = NumberOr(save.GetPracticeMelodyPatternIndex(), 0);
    m_IntervalPattern = NumberOr(save.GetPracticeIntervalPatternIndex(), 0);
    m_ChordPattern = NumberOr(save.GetPracticeChordPatternIndex(), 0);
    // Each difficulty remembers an interval of its own, so changing the difficulty doesn't lose
    // the choice made for another.
    for (size_t place = 0; place < Difficulties.size(); ++place) {
        m_IntervalDegrees[place] = NumberOr(save.GetPracticeIntervalDegreeIndex(Difficulties[place]).value_or(""), 0);
    }
    // Comes last, since it has to see all the values that were just read.
    FitOutsideValues();
}

void PracticeOptions::SaveCurrentPracticeValues() const {
    // Writes each option in the form ResetCurrentValues reads: enumerators by name, numbers as
    // digits. The scale note type is the exception and goes in as a number. A new option has to be
    // added to both methods.
    SaveManager& save = *SaveManager::Instance();
    save.SavePracticeTheme(Enum::Name(m_GameType));
    save.SavePracticeDifficulty(Enum::Name(m_Difficulty));
    save.SavePracticeScaleType(Enum::Name(m_ScaleType));
    save.SavePracticeScaleKey(Enum::Name(m_ScaleKey));
    save.SavePracticeTimeSignature(Enum::Name(m_TimeSignature));
    save.SavePracticeInstrument(Enum::Name(m_Instrument));
    save.SavePracticeTempo(Numbers::General(m_Tempo));
    save.SavePracticeScaleNoteAmount(Join(m_ScaleNoteAmount));
    save.SavePracticeScaleNoteType(Join(static_cast<int>(m_ScaleNoteType)));
    save.SavePracticeMelodyPatternIndex(Join(m_MelodyPattern));
    save.SavePracticeIntervalPatternIndex(Join(m_IntervalPattern));
    save.SavePracticeChordPatternIndex(Join(m_ChordPattern));
    for (size_t place = 0; place < Difficulties.size(); ++place) {
        save.SavePracticeIntervalDegreeIndex(Difficulties[place], Join(m_IntervalDegrees[place]));
    }
}

// ---- In words

std::string PracticeOptions::GetGameTypeDescription(ELevelType theme) {
    // A theme without a text shows as a dash, as does a time signature; a scale note type without
    // one gives an empty text.
    return Word("GetGameTypeDescription", Enum::Name(theme), "-");
}

std::string PracticeOptions::GetTimeSignatureDescription(ETimeSignature timeSignature) {
    return Word("GetTimeSignatureDescription", Enum::Name(timeSignature), "-");
}

std::string PracticeOptions::GetScaleNoteTypeDescription(EScaleNoteType noteType) {
    return Word("GetScaleNoteTypeDescription", Enum::Name(noteType));
}

std::string PracticeOptions::GetDifficultyDescription() const { return Word("Difficulty", Enum::Name(m_Difficulty)); }
std::string PracticeOptions::GetScaleDescription() const { return NoteManager::Instance()->GetScaleTypeText(m_ScaleType); }
std::string PracticeOptions::GetKeyDescription() const { return NoteManager::GetScaleKeyText(m_ScaleKey); }

// PracticeModeManager compares this name with the one stored in each record, so a pattern renamed
// in the content no longer matches the runs played under its old name.
std::string PracticeOptions::GetPresetDescription(ELevelType theme) const {
    const MelodyPattern* pattern = PatternOf(theme);
    return pattern ? pattern->name : RandomWord();
}

std::string PracticeOptions::GetIntervalDegreeDescription() const {
    // This is the interval itself, such as 3 for a third, and not its place in the list.
    const int interval = CurrentIntervalDegreeValue();
    return interval == RandomChoice ? RandomWord() : GetIntervalDegreeDescription(interval);
}

std::string PracticeOptions::GetIntervalDegreeDescription(int interval) const {
    // The lists of intervals and names run in parallel: with the intervals 3 and 5, a 5 is found
    // at index 1 and takes the second name. An interval that isn't listed gives an empty text; a
    // list of names that is too short makes at() throw.
    const IntervalDegree& degrees = CurrentTables().intervalDegree;
    const int index = IndexIn(degrees.interval, std::ranges::find(degrees.interval, interval));
    return index == RandomChoice ? "" : degrees.name.at(index);
}

// ---- From words

ELevelType PracticeOptions::GetGameType(std::string_view textValue) { return Enum::Parse<ELevelType>(textValue); }
ESongDifficulty PracticeOptions::GetDifficulty(std::string_view textValue) { return Enum::Parse<ESongDifficulty>(textValue); }
ETimeSignature PracticeOptions::GetTimeSignature(std::string_view textValue) { return Enum::Parse<ETimeSignature>(textValue); }

ScaleType PracticeOptions::GetScaleType(std::string_view textValue) {
    std::string name(textValue);
    // Enumerators can't contain spaces, so a scale written in two words is looked up with an
    // underscore between them. A name that has its underscore already passes unchanged, so both
    // spellings can be read.
    std::ranges::replace(name, ' ', '_');
    return Enum::Parse<ScaleType>(name);
}

EScaleNoteType PracticeOptions::GetScaleNoteType(std::string_view description) {
    // Goes the way back from the text on the screen by building the text of each type until one
    // matches. Should two types share a text, the first wins.
    for (const EScaleNoteType type : Enum::Values<EScaleNoteType>()) {
        if (GetScaleNoteTypeDescription(type) == description) return type;
    }
    return EScaleNoteType::SingleNote;
}

int PracticeOptions::GetPatternIndex(ELevelType theme, std::string_view name) const {
    const auto patterns = PatternsOf(theme);
    return IndexIn(patterns, std::ranges::find(patterns, name, &MelodyPattern::name));
}

int PracticeOptions::GetIntervalDegreeIndex(ESongDifficulty difficulty, std::string_view degreeName) const {
    // TablesOf answers with Easy's tables for an unknown difficulty, so without this check such a
    // value would get an index into Easy's names.
    if (std::ranges::count(Difficulties, difficulty) == 0) return RandomChoice;
    const std::vector<std::string>& names = TablesOf(difficulty).intervalDegree.name;
    return IndexIn(names, std::ranges::find(names, degreeName));
}
