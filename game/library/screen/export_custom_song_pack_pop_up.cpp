/*
 * Offers an own song to the server as a song pack or as a template. ShowPopUp resets the form for
 * the song; OnInputChange and Warn decide between them whether the button can be pressed. Submit
 * checks the name and goes on to one of two routines, which ask the server whether the name is
 * taken, push the data and call Finish. Outcomes are read from shared managers, so each routine
 * waits for earlier work before its own request.
 */
#include "game/library/screen/export_custom_song_pack_pop_up.h"

#include "engine/data/content.h"
#include "engine/data/unicode.h"
#include "engine/interface/button.h"
#include "engine/interface/input_field.h"
#include "engine/interface/text.h"
#include "game/core/util/presence.h"
#include "game/library/packs/cache_custom_song_items.h"
#include "game/library/shared/server_custom_song_pack_manager.h"
#include "game/library/shared/server_song_template_manager.h"
#include "game/library/songs/user_song_manager.h"
#include "game/puzzle/engine/generator/my_song_analyze_manager.h"
#include "game/ui/popups/loading_faders.h"
#include "game/ui/popups/message_pop_up.h"

// One of a few words, between two arrows that go round and round.
class WordWheel : public Component {
public:
    Ref<Text> textWord;
    Event<> onChanged;

    // Raises no event, so a form can fill its wheels without being told of each; Step raises it.
    // The index must lie within the words.
    void Offer(std::vector<std::string> words, int index) {
        m_Words = std::move(words);
        m_Index = index;
        textWord->SetText(m_Words.at(index));
    }
    void Step(int step) {
        const int count = static_cast<int>(m_Words.size());
        // Adding count keeps a step back from going below zero: with 5 words, -1 from 0 gives 4,
        // and +1 from 4 gives 0. Offer takes the words by value, so m_Words itself can be passed
        // to it.
        Offer(m_Words, (m_Index + step + count) % count);
        onChanged.Raise();
    }
    int Index() const { return m_Index; }

private:
    std::vector<std::string> m_Words;
    int m_Index = 0;
};

// What the pop-up asks for. Template: "library/export_form".
class ExportForm : public Component {
public:
    Ref<WordWheel> modeSelector, genre, difficulty, templateCategory;
    Ref<Object> parentSongMode, parentTemplateMode;
    Ref<InputField> inputSongName, inputArtist, inputTemplateName;
    Ref<Text> textWarning;
    Ref<Button> buttonSubmit;

    void Reset(const UserSongData& song);
    void OnInputChange();
    void OnRelease() { Submit(); }

private:
    bool IsTemplate() const { return modeSelector->Index() == 1; }
    void Warn(std::string_view key);
    Routine Submit();
    Routine SubmitSongPack(UserSongData song);
    Routine SubmitTemplate(UserSongData song);
    bool IsNameFree(const ServerDatabaseActionManager& manager, std::string_view warningKey);

    // The id is kept and not the song, which Submit looks up afresh and may no longer find.
    std::string m_SongId;
};

COMPONENT(WordWheel, Component, textWord, onChanged, Step)
COMPONENT(ExportForm, Component, modeSelector, genre, difficulty, templateCategory, parentSongMode, parentTemplateMode,
          inputSongName, inputArtist, inputTemplateName, textWarning, buttonSubmit, OnInputChange, OnRelease)
COMPONENT(ExportCustomSongPackPopUp, PopUpController, form, parentForm)

namespace {
std::string Words(std::string_view key) { return Content::Text(Join("library/ExportCustomSongPackPopUp/", key)); }

// Gives one word for each value from first up to but not including end, so a wheel's index is the
// value minus first.
template <class E>
std::vector<std::string> WordsFor(E first, E end, const std::function<std::string(E)>& wordFor) {
    std::vector<std::string> words;
    for (int value = int(first); value < int(end); ++value) words.push_back(wordFor(static_cast<E>(value)));
    return words;
}

// After a push ReturnBoolean tells whether it went through; the pop-up stays open when it did not.
void Finish(const ServerDatabaseActionManager& manager) {
    if (!manager.ReturnBoolean()) return ExportCustomSongPackPopUp::TellOfRefusal(manager);
    ExportCustomSongPackPopUp::Instance()->OnExit();
}
}  // namespace

void ExportCustomSongPackPopUp::ShowPopUp(const std::string& songId) {
    // The form is made once and kept; Reset replaces what the last song left in it.
    if (!m_Form) m_Form = Instantiate(*form, {.parent = parentForm.Get()}).Get<ExportForm>();
    m_Form->Reset(*NotNone(UserSongManager::Instance()->GetMySongDataWithId(songId)));
    Open();
}

void ExportCustomSongPackPopUp::TellOfRefusal(const ServerDatabaseActionManager& manager) {
    const std::string other = Content::Text("shared_songs/ServerPublishedSongsManager/Not Done Message");
    MessagePopUp::Instance()->ShowPopUp(manager.LastOutcome() == Outcome::Denied ? Words("No Right Message") : other);
}

void ExportForm::Reset(const UserSongData& song) {
    m_SongId = song.uniqueId;
    // The fields are set without events, so the check in OnInputChange can wait until all of them
    // have their new values.
    inputSongName->SetTextWithoutEvent(song.songName);
    inputTemplateName->SetTextWithoutEvent(song.songName);
    inputArtist->SetTextWithoutEvent("");
    modeSelector->Offer({Words("Modes/Song"), Words("Modes/Template")}, 0);
    const auto genreName = [](EWorldType world) { return Words(Join("Genre Names/", Enum::Name(world))); };
    // Index and EWorldType value are used as one here and in SubmitSongPack, which holds as long
    // as Natural is 0.
    genre->Offer(WordsFor<EWorldType>(EWorldType::Natural, EWorldType::MaxCount, genreName), static_cast<int>(song.Genre()));
    const auto difficultyName = [](ESongDifficulty value) { return std::string(Enum::Name(value)); };
    difficulty->Offer(WordsFor<ESongDifficulty>(ESongDifficulty::Easy, ESongDifficulty::Max, difficultyName), 0);
    const auto categoryName = [](auto category) {
        return ServerSongTemplateManager::Instance()->GetCategoryDescription(category);
    };
    templateCategory->Offer(WordsFor<ESongTemplateCategory>({}, ESongTemplateCategory::MaxCount, categoryName), 0);
    OnInputChange();
}

void ExportForm::OnInputChange() {
    parentSongMode->SetActive(!IsTemplate());
    parentTemplateMode->SetActive(IsTemplate());
    // Any change takes back a warning, and with it the block that Warn put on the button.
    textWarning->Owner().SetActive(false);
    const auto isFilled = [](const Ref<InputField>& field) { return !Unicode::Trim(field->GetText()).empty(); };
    buttonSubmit->SetInteractable(IsTemplate() ? isFilled(inputTemplateName) : isFilled(inputSongName) && isFilled(inputArtist));
}

void ExportForm::Warn(std::string_view key) {
    textWarning->Owner().SetActive(true);
    textWarning->SetText(Words(key));
    buttonSubmit->SetInteractable(false);
}

Routine ExportForm::Submit() {
    const UserSongData* song = UserSongManager::Instance()->GetMySongDataWithId(m_SongId);
    if (!song) co_return;
    // The name becomes a key; with a slash the record would land inside another.
    if (!IsValidBackendKey((IsTemplate() ? inputTemplateName : inputSongName)->GetText())) co_return Warn("Bad Name Warning");
    // Lives to the end of the routine, through the waits below and on each way out.
    const Shown<FrontLoadingFader> overlay;
    if (IsTemplate()) {
        // Both routines take the song by value, so their waits do not depend on the manager
        // keeping it.
        co_await SubmitTemplate(*song);
    } else {
        co_await SubmitSongPack(*song);
    }
}

// After a check ReturnBoolean means that the name is taken. An outcome other than Done says
// nothing certain about the name, so it brings the refusal message and counts as not free.
bool ExportForm::IsNameFree(const ServerDatabaseActionManager& manager, std::string_view warningKey) {
    const bool isAnswered = manager.LastOutcome() == Outcome::Done;
    if (!isAnswered) ExportCustomSongPackPopUp::TellOfRefusal(manager);
    if (manager.ReturnBoolean()) Warn(warningKey);
    return isAnswered && !manager.ReturnBoolean();
}

Routine ExportForm::SubmitSongPack(UserSongData song) {
    ServerCustomSongPackManager& packs = *ServerCustomSongPackManager::Instance();
    CustomSongPackData pack;
    pack.songName = inputSongName->GetText();
    pack.songArtist = inputArtist->GetText();
    pack.songGenre = static_cast<EWorldType>(genre->Index());
    // The wheel starts at Easy, not at 0, so its index 1 stands for Easy + 1.
    pack.difficulty = static_cast<ESongDifficulty>(static_cast<int>(ESongDifficulty::Easy) + difficulty->Index());
    pack.mapLevelCount = MySongAnalyzeManager::Instance()->CountMapLevels(song).value_or(0);
    pack.songInfoScaleType = song.SongInfoScaleType();
    pack.jsonMainData = song.jsonMainData;
    pack.jsonTracksData = song.jsonTracksData;
    // A count without a result is 0 too, and stops here before the server is asked.
    if (pack.mapLevelCount == 0) co_return Warn("No Levels Warning");

    co_await packs.WhileOccupiedOrBusy();
    packs.CheckServerDataExist(pack.songName, pack.songGenre, pack.difficulty);
    co_await packs.WhileBusy();
    if (!IsNameFree(packs, "textWarningSongDuplicateName")) co_return;
    co_await packs.PushSongData(pack);
    CacheCustomSongItems::Instance()->CreateSongObjects();
    Finish(packs);
}

Routine ExportForm::SubmitTemplate(UserSongData song) {
    ServerSongTemplateManager& templates = *ServerSongTemplateManager::Instance();
    const auto category = static_cast<ESongTemplateCategory>(templateCategory->Index());
    co_await templates.WhileOccupiedOrBusy();
    // The name is checked together with the category, as it is with genre and difficulty for a
    // pack.
    templates.CheckServerDataExist(inputTemplateName->GetText(), category);
    co_await templates.WhileBusy();
    if (!IsNameFree(templates, "textWarningTemplateDuplicateName")) co_return;
    co_await templates.PushTemplate(song, inputTemplateName->GetText(), category);
    Finish(templates);
}
