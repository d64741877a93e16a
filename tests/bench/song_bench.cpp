#include <malloc.h>

#include <boost/json/parse.hpp>
#include <cstdio>
#include <cstdlib>

#include "engine/sound/audio_callback.h"
#include "engine/sound/sound_log.h"
#include "game/music/instruments/addressable_instruments.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/song/song_json.h"
#include "game/puzzle/engine/generator/my_song_analyze_manager.h"
#include "tests/bench/bench.h"
#include "tests/driver/band.h"
#include "tests/driver/player.h"

namespace {
void Require(bool holds, const char* what) {
    if (holds) return;
    std::fprintf(stderr, "%s\n", what);
    std::exit(1);
}
}  // namespace

// Whole frames with their mixing, against the second that they fill. Two of the tracks play a chord on each sixteenth.
BENCH(song8Tracks185, 0.05) {
    Player player;
    Scene::LoadNow("Core", Scene::ERole::Beside);
    auto& loader = *Object::FindFirst<AddressableInstruments>();
    loader.Activate();
    Require(player.WaitUntil([&] { return loader.IsLoadingFinished(); }), "the instruments don't load");
    InstrumentManager::Instance()->EnableAllAudioSources(true);
    SoundLog::SetKept(false);

    float heard = 0;
    const AudioCallback ear(EAudioStage::Listen, [&](const AudioBuffer& buffer) { heard = std::max(heard, buffer.samples[0]); });
    Band::Open(Band::BusySong(16, 185)).Play();
    player.Wait(5);  // until as many notes ring as ever will

    heard = 0;
    const double seconds = SecondsPerCall([&] { player.Frames(60); });
    Require(heard > 0.1f, "song8Tracks185 is silent");
    return {seconds, 1};
}

// Reading includes the check of every note.
BENCH(songTexts, 4.0) {
    mallopt(M_TRIM_THRESHOLD, 64 << 20);  // or the plain parse pays for fresh pages each time, and looks eight times slower
    mallopt(M_MMAP_THRESHOLD, 16 << 20);
    const Player player;
    Scene::LoadNow("Core", Scene::ERole::Beside);
    const SequencerSong song = Band::BusySong(16, 185);
    const std::string settings = SongJson::SettingsText(song.songMainData), tracks = SongJson::TracksText(song.songTracksData);
    Require(SongJson::Read(settings, tracks) == song, "songTexts reads another song than it wrote");

    const auto writeAndRead = [&] {
        benchmark::DoNotOptimize(
            SongJson::Read(SongJson::SettingsText(song.songMainData), SongJson::TracksText(song.songTracksData)));
    };
    const auto plainParse = [&] {
        benchmark::DoNotOptimize(boost::json::parse(settings));
        benchmark::DoNotOptimize(boost::json::parse(tracks));
    };
    return Compare({writeAndRead}, {plainParse});
}

// All that a run does but handing its melodies to the catalogue.
BENCH(songToLevels, 20) {
    Player player;
    player.GoToHub();
    const SequencerSong song = Band::BusySong(16, 185);
    const std::string settings = SongJson::SettingsText(song.songMainData), tracks = SongJson::TracksText(song.songTracksData);
    const auto cut = [&] { Require(MySongAnalyzeManager::Instance()->CountMapLevels(song) > 8, "songToLevels has no levels"); };
    const auto plainParse = [&] {
        benchmark::DoNotOptimize(boost::json::parse(settings));
        benchmark::DoNotOptimize(boost::json::parse(tracks));
    };
    return Compare({cut}, {plainParse});
}
