/*
 * Counts the beats that have passed since the row's preview began, from frame time and the
 * sequencer's tempo, and sways the disc by that count.
 */
#include "game/library/screen/previewed_row.h"

#include "engine/drawing/sprite.h"
#include "game/library/screen/genre_disc.h"
#include "game/music/song/sequencer_manager.h"
#include "game/ui/styles/paper_button.h"

COMPONENT(PreviewedRow, Component, disc, buttonPreview, iconPreview, iconPause)

void PreviewedRow::FollowPreview(PreviewKey key, ESongMode mode) {
    m_Key = std::move(key);
    m_Mode = mode;
    m_Beats.reset();
    buttonPreview->SetIcon(iconPreview);
    PreviewedRow::OnFrame();
}

void PreviewedRow::OnFrame() {
    const bool isPlaying = m_Key && SongPreviewManager::Instance()->IsPlaying(*m_Key, m_Mode);
    // The frame after a stop still gets through, as m_Beats is set: it brings back the speaker and
    // sways the disc to 0.
    if (!isPlaying && !m_Beats) return;
    if (isPlaying != m_Beats.has_value()) buttonPreview->SetIcon(isPlaying ? iconPause : iconPreview);
    const float passed = Time::Delta() * SequencerManager::Instance()->Tempo() / 60;
    m_Beats = isPlaying ? std::optional(m_Beats.value_or(0) + passed) : std::nullopt;
    disc->Sway(m_Beats.value_or(0));
}
