/*
 * Reports what the player does in the sequencer and with own or shared songs. Plain button presses
 * go out by name alone, while a song, an instrument or a search text is passed as a parameter to a
 * row of the event table. Adding and removing notes meet in SendNote, and the two searches meet in
 * SendSearch, which keeps the parameters of such pairs alike. Nothing is stored between calls.
 */
#pragma once

#include "game/analytics/events/event_family.h"

// The composer, and the songs that are made in it.
class ComposerEvents : protected EventFamily {
public:
    void SendSequencerSettings_SongLength(int songLength) { Send("SequencerSettings_SongLength", {{"SongBars", songLength}}); }
    // Unlike length, scale and key, the time signature is reported without its value, so it needs
    // no row.
    void SendSequencerSettings_TimeSignature() { SendName("SequencerSettings_TimeSignature"); }
    void SendSequencerSettings_SongScale(Text songScale) { Send("SequencerSettings_SongScale", {{"SongScale", songScale}}); }
    void SendSequencerSettings_SongKey(Text songKey) { Send("SequencerSettings_SongKey", {{"SongKey", songKey}}); }
    void SendSequencerSaveSongNewEvent(Text songName) { Send("SequencerMainScreen_SaveSongNew", {{"SongName", songName}}); }
    void SendSequencerSaveSongReplaceEvent(Text songName) {
        Send("SequencerMainScreen_SaveSongReplace", {{"SongName", songName}});
    }

    // ---- Playing
    void SendSequencerMainScreenPlayEvent() { SendName("SequencerMainScreen_Play"); }
    void SendSequencerMainScreenPauseEvent() { SendName("SequencerMainScreen_Pause"); }
    void SendSequencerMainScreenStopEvent() { SendName("SequencerMainScreen_Stop"); }
    void SendSequencerMainScreenLoopOnEvent() { SendName("SequencerMainScreen_LoopOn"); }
    void SendSequencerMainScreenLoopOffEvent() { SendName("SequencerMainScreen_LoopOff"); }
    void SendSequencerTrackEditorPlayEvent() { SendName("SequencerTrackEditor_Play"); }
    void SendSequencerTrackEditorPauseEvent() { SendName("SequencerTrackEditor_Pause"); }
    void SendSequencerTrackEditorStopEvent() { SendName("SequencerTrackEditor_Stop"); }
    void SendSequencerTrackEditorLoopOnEvent() { SendName("SequencerTrackEditor_LoopOn"); }
    void SendSequencerTrackEditorLoopOffEvent() { SendName("SequencerTrackEditor_LoopOff"); }

    // ---- Editing
    void SendSequencerTrackEditorOpen() { SendName("SequencerTrackEditor_Open"); }
    // The steps are a count of sixteenths, which SendNote turns into a text: 2 steps are reported
    // as 1/8.
    void SendSequencerTrackEditor_AddNote(Text instrument, Text note, int steps) {
        SendNote("SequencerAddNote", instrument, note, steps);
    }
    void SendSequencerTrackEditor_RemoveNote(Text instrument, Text note, int steps) {
        SendNote("SequencerRemoveNote", instrument, note, steps);
    }
    // Gives the instrument alone, as one event stands for the whole deletion and no single note or
    // length applies.
    void SendSequencerTrackEditorDeleteNotesEvent(Text instrument) {
        Send("SequencerDeleteTrackNotes", {{"Instrument", instrument}});
    }
    void SendSequencerInstrumentAddEvent(Text instrument) { Send("SequencerAddInstrument", {{"Instrument", instrument}}); }
    void SendSequencerInstrumentRemoveEvent(Text instrument) { Send("SequencerRemoveInstrument", {{"Instrument", instrument}}); }
    void SendSequencerUnlockTracksEvent() { SendName("SequencerUnlockTracks"); }

    // ---- Own and published songs
    void SendMySongPublishEvent(Text songName) { Send("MySong_Publish", {{"SongName", songName}}); }
    void SendMySongUnpublishEvent(Text songName) { Send("MySong_Unpublish", {{"SongName", songName}}); }
    void SendSharedSongLikeEvent(Text songName) { Send("SharedSong_Like", {{"SongName", songName}}); }
    void SendSharedSongUnlikeEvent(Text songName) { Send("SharedSong_Unlike", {{"SongName", songName}}); }
    // The second text is the key under which the input is reported; it differs from the username
    // search so that the two can be told apart by parameter too.
    void SendSharedSongSearchBySongNameEvent(Text input) { SendSearch("SharedSong_Search_SongName", "SongName", input); }
    void SendSharedSongSearchByUsernameEvent(Text input) { SendSearch("SharedSong_Search_Username", "Username", input); }

private:
    // The name serves as both event and row, so a new caller needs a row that takes Instrument,
    // Note and Length.
    void SendNote(Text name, Text instrument, Text note, int steps);
    // Drops the event if the input is empty, so callers need not check it first.
    void SendSearch(Text name, Text parameter, Text input);
};
