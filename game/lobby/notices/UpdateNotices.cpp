/*
 * Decides after an app update whether to tell of new levels or of episodes, and shows those popups
 * later from the entry steps. The update handlers only set a static TriggeredToShow; the matching
 * ShowUpdatePopupIfCan takes it back and waits for the popup. For levels, the recorder keeps the
 * count last known. New levels are the table's maximum less that count, and opening the popup
 * stores the new maximum.
 */
#include "game/lobby/notices/UpdateNotices.h"

#include "game/app/AppUpdateAssistant.h"
#include "game/app/Director.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/entry_tasks/EntryStep.h"
#include "game/lobby/Lobby.h"
#include "game/lobby/NextToPlay.h"
#include "game/Prelude.h"
#include "platform/core/Profile.h"

using namespace Custom;

REGISTER(StageUpdatePopup)
REGISTER(EpisodeUpdatePopup)

// ---- new levels

static const ListEntry looksForNewLevels(AppUpdateAssistant::UpdateHandlers, AppUpdateAssistant::Handler::StageUpdate,
                                         StageUpdatePopup::OnAppUpdated);
static const ListEntry tellsOfNewLevels(EntryStep::UpdateNotices, 30,
                                        []() -> Task<> { co_await StageUpdatePopup::ShowUpdatePopupIfCan(); });
// The notice itself notes the count too, but would never come to anyone whose first version was a later one.
static const ListEntry countsTheKnownLevels(Lobby::BeforeSetup, 0, []
{
    if (!StageUpdatePopup::TriggeredToShow && !StageUpdatePopup::IsLastLevelExist())
        StageUpdatePopup::SetLastMaxLevel(LevelEpisodeData::ThemeInfo().MaxLevel);
});

int StageUpdatePopup::LastMaxLevel() { return Director::CommonRecorder().Get(LastMaxLevelCountKey, -1); }
void StageUpdatePopup::SetLastMaxLevel(int value) { Director::CommonRecorder().Set(LastMaxLevelCountKey, value); }

// From the table itself: just after an update, the count that was last known is still the old version's.
int StageUpdatePopup::NewLevelCount()
{
    // A known 1150 and a table of 1200 give 50. A table that shrank to 1100 gives 0, not -50.
    return IsLastLevelExist() ? std::max(LevelEpisodeData::ThemeInfo().MaxLevel - LastMaxLevel(), 0) : 0;
}

void StageUpdatePopup::OnAppUpdated(const Version& prevVersion, const Version&)
{
    // An existing count is left as it is here, so levels passed over now still count as new at the
    // next update.
    if (NextToPlay::IsMapTaken()) return;
    if (prevVersion < Version("23.1206.00") || NewLevelCount() > 0) TriggeredToShow = true;
}

Task<bool> StageUpdatePopup::ShowUpdatePopupIfCan()
{
    // Cleared before the wait, so a second call answers false instead of opening the popup again.
    if (!std::exchange(TriggeredToShow, false)) co_return false;
    co_await PopupUtility::ShowAsync<StageUpdatePopup>();
    co_return true;
}

void StageUpdatePopup::OnWillEnter()
{
    constexpr int CountWhenUnknown = 200;
    constexpr std::string_view Placeholder = "[levels]";
    // Worked out before the next line stores the maximum, after which the difference would be 0.
    // When no count is known, or the table has not grown, the text says 200.
    const std::string count = std::to_string(NewLevelCount() > 0 ? NewLevelCount() : CountWhenUnknown);
    SetLastMaxLevel(LevelEpisodeData::ThemeInfo().MaxLevel);

    std::string text = Localized(StageCountTextKey);
    for (size_t at; (at = text.find(Placeholder)) != std::string::npos;) text.replace(at, Placeholder.size(), count);
    stageCountText->SetText(text);
}

// ---- episodes

static const ListEntry looksForOldHands(AppUpdateAssistant::UpdateHandlers, AppUpdateAssistant::Handler::EpisodeUpdate,
                                        EpisodeUpdatePopup::OnAppUpdated);
static const ListEntry tellsOfEpisodes(EntryStep::UpdateNotices, 40, []() -> Task<>
{
    if (co_await EpisodeUpdatePopup::ShowUpdatePopupIfCan()) co_await LevelPageEnterTask::AnimateLevelSceneUI();
});

void EpisodeUpdatePopup::OnAppUpdated(const Version&, const Version&)
{
    // Goes by the profile's InstallVersion, not by the previous version that is handed in.
    if (Version(Vorteq::Profile::InstallVersion()) < Version("23.1116.00") && PlayerInfo::HighestClearedLevelIndex() >= MinStage &&
        !HaveEverSeen(DescribedName))
        TriggeredToShow = true;
}

Task<bool> EpisodeUpdatePopup::ShowUpdatePopupIfCan()
{
    if (!std::exchange(TriggeredToShow, false)) co_return false;
    co_await PopupUtility::ShowAsync<EpisodeUpdatePopup>();
    co_return true;
}
