/*
 * Fills the card from the next level to be played, then brings in the fanfare and the claim
 * button, each after its own delay.
 */
#include "game/lobby/episodes/NewEpisodePopup.h"

#include "engine/animation/Tween.h"
#include "engine/core/Clock.h"
#include "game/data/SimpleSound.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/Prelude.h"

REGISTER(NewEpisodePopup)

void NewEpisodePopup::OnWillEnter()
{
    const int level = LevelEpisodeData::NextLevelIndex();
    episodeName->SetText(Localized(LevelEpisodeData::GetDrawInfo(level).DisplayName.value_or("")));
    episodeNumber->SetText(std::to_string(LevelEpisodeData::GetEpisodeNumber(level)));
    episodeImage->SetSprite(LevelEpisodeData::GetCurrentMainBg());
    claimButton->SetActive(false);
    // The target ties the delayed call to this popup, whose button it touches.
    DelayedCall(1.3f, [this] { claimButton->SetActive(true); }).SetTarget(*this);
    PlaySfxAsync().Start();
}

Task<> NewEpisodePopup::PlaySfxAsync()
{
    // The division must stay in floating point: 400 gives 0.4 seconds, where whole numbers would
    // give 0.
    co_await Frame.Delay(soundDelay / 1000.0, WhileInUse());
    SimpleSound::Play("Fanfare_episode");
}
