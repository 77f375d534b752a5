/*
 * Runs the play buttons of a ready popup, with or without a reward video before the level.
 * InitPlayButtons has to come first, since it sets the level, the kind and the grey callback that
 * the rest reads. Plain play, play after a video and the popup's close button all end in
 * QuitPopup, which may put an advice popup in between and then closes the ready popup with the
 * result.
 */
#include "game/flow/level_popups/PlayButtonsHolder.h"

#include "game/analytics/LogHelper.h"
#include "game/boosters/BoosterHelper.h"
#include "game/data/PlayerPrefsHelper.h"
#include "game/data/SimpleSound.h"
#include "game/data/UserLevelData.h"
#include "game/economy/ads/RewardAdHelper.h"
#include "game/flow/level_popups/AdvicePopups.h"
#include "game/flow/level_popups/ReadyPopupBase.h"
#include "game/levels/LevelKind.h"
#include "game/levels/LevelLife.h"

using namespace Custom;

REGISTER(PlayButtonsHolder)

static SavedValue<DateTime> lastVideo{"LAST_VIDEO_SHOWN_TIME_ON_PLAY_BUTTON_CLICK", OnPhone};

DateTime PlayButtonsHolder::LastShownVideoTime() { return lastVideo(); }

// Kinds of the map share the name of Normal, others use their own. Exposure, video and the
// clean-up in QuitPopup must all get the same string, so the kind may not change between them.
std::string PlayButtonsHolder::Zone() const
{
    return fmt::format("{0}_{1}", "PlayButtonsHolder", NameOf(LevelKind::Of(kind).isOfTheMap ? LevelPlayMode::Normal : kind));
}

int PlayButtonsHolder::Record() const { return LevelKind::Of(kind).RecordOf(levelIndex); }

void PlayButtonsHolder::InitPlayButtons(int level, LevelPlayMode ofKind, std::function<void()> onGreyClick, bool showVideoRoot)
{
    onClickOnDisable = std::move(onGreyClick);
    levelIndex = level;
    kind = ofKind;
    shownVideo = false;
    normalRoot->SetActive(!showVideoRoot);
    videoRoot->SetActive(showVideoRoot);
    SetButtonActivation(true);
    if (!showVideoRoot) return;
    RewardAdHelper::OnExposedRewardAd(Zone(), How::EVENT_EXPOSURE);
    // Moves that still wait for a level would not become more.
    const bool givesMoves = FailCount::Get(Record()) >= FreeMovesHelper::NeededFailCount && !FreeMovesHelper::CanAddMoves();
    // Exactly one of the two shows: with five fails and no moves waiting it is the moves, with
    // fewer fails or with moves still waiting the booster.
    videoFreeBoosterButton->GetNode().SetActive(!givesMoves);
    videoAddMovesButton->GetNode().SetActive(givesMoves);
}

void PlayButtonsHolder::SetButtonActivation(bool setActive)
{
    // Swaps the handler together with the state, so a grey button cannot reach a play action.
    const auto bind = [&](ButtonColorChanger& button, void (PlayButtonsHolder::*action)())
    { button.SetEnabled(setActive, std::bind_front(setActive ? action : &PlayButtonsHolder::OnClickOnDisable, this)); };
    for (const Weak<ButtonColorChanger>& button : playButtons) bind(*button, &PlayButtonsHolder::OnClickPlay);
    bind(*videoFreeBoosterButton, &PlayButtonsHolder::OnClickVideoFreeBooster);
    bind(*videoAddMovesButton, &PlayButtonsHolder::OnClickVideoAddMoves);
}

void PlayButtonsHolder::OnClickOnDisable()
{
    if (onClickOnDisable) onClickOnDisable();
}

bool PlayButtonsHolder::CheckHasHeart() const
{
    const LevelKind played = LevelKind::Of(kind);
    // A trial passes, and so does a kind without a CanPay; otherwise CanPay decides.
    return LevelLife::IsTrial() || !played.CanPay || played.CanPay();
}

void PlayButtonsHolder::OnClickPlay()
{
    SimpleSound::Play("button_click"); // a grey button only says why
    if (CheckHasHeart()) QuitPopup(true).Start();
}

void PlayButtonsHolder::OnClickVideoFreeBooster()
{
    PlayAfterVideo([zone = Zone()] { BoosterHelper::GiveRandomFreeBooster(zone); });
}

void PlayButtonsHolder::OnClickVideoAddMoves() { PlayAfterVideo(FreeMovesHelper::OnAfterVideo); }

void PlayButtonsHolder::PlayAfterVideo(std::function<void()> grant)
{
    SimpleSound::Play("button_click");
    if (!CheckHasHeart()) return;
    // Weak, because the callbacks run later and should not keep the holder alive.
    const Weak<PlayButtonsHolder> self(this);
    const auto onEarned = [self, grant = std::move(grant)]
    {
        // Comes before self is used and needs nothing from the holder, so the help is granted even
        // if the popup has gone by then.
        grant();
        self->OnShowVideo();
    };
    RewardAdHelper::ShowVideoAd(Zone(), onEarned, [self] { self->QuitPopup(true).Start(); });
}

void PlayButtonsHolder::OnShowVideo()
{
    // The saved time holds back the next video offer in ReadyPopupBase, while shownVideo keeps
    // QuitPopup from advising another video now.
    lastVideo.SetNow();
    shownVideo = true;
}

Task<> PlayButtonsHolder::QuitPopup(bool goToLevel)
{
    LogHelper::RemoveChanceProcessIfExist(Zone());
    // At most one advice is shown, the moves before the booster, and none to a player who closes
    // the popup or has just earned help.
    if (goToLevel && !shownVideo)
    {
        if (Guard([&] { return FreeMovesHelper::CanShow(Record()); })) co_await PopupUtility::ShowAsync<FreeMovesAdvicePopup>();
        else if (Guard([&] { return FreeBoosterAdvicePopup::CanShow(Record()); }))
            co_await PopupUtility::ShowAsync<FreeBoosterAdvicePopup>();
        // The ready popup may have gone while the advice was open, and then there is nothing left
        // to close.
        WhileInUse().ThrowIfCancelled();
    }
    GetNode().GetAbove<ReadyPopupBase>()->Close({goToLevel, levelIndex});
}
