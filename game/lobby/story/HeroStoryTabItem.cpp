/*
 * Draws an episode's card from the story table, locked or open by the levels the player has
 * cleared, and answers taps on it. Initialize picks the table entry that both click handlers use
 * later. A tap on the lock starts a shake and a toast, which are let go when the card is disabled.
 */
#include "game/lobby/story/HeroStoryTabItem.h"

#include "game/analytics/LogHelper.h"
#include "game/levels/PlayerInfo.h"
#include "game/Prelude.h"
#include "game/ui/PopupUtility.h"
#include "game/ui/ToastMessageAnim.h"

REGISTER(HeroStoryTabItem)
REGISTER(HeroStoryTabLastItem)

std::string_view HeroStoryTabItem::GetEpisodeName(std::string_view episodeNameText, bool isLock)
{
    // While locked, "New Hero, Zoduv" is cut to "New Hero"; a title without that phrase is
    // returned whole.
    return isLock && episodeNameText.find(NewHeroEpisodeTitle) != episodeNameText.npos ? NewHeroEpisodeTitle : episodeNameText;
}

void HeroStoryTabItem::Initialize(int zeroBasedIndex)
{
    // A recycled card may come back with another scale.
    GetNode().SetScale(1);
    const int episode = zeroBasedIndex + 1;
    myDrawInfo = HeroStoryDataContainer::GetInfoOrDefault(episode);
    if (!myDrawInfo || myDrawInfo->episodeName.empty())
        return LogHelper::SendAssertLog("HeroStoryTabItem.Initialize", fmt::format("Episode {0} info is null or empty!", episode));

    // Episode 2 needs 20: a highest index of 19 leaves it locked, and 20 opens it.
    const bool isLock = Custom::PlayerInfo::HighestClearedLevelIndex() < myDrawInfo->episodeUnlockLevel;
    const bool hasStory = !myDrawInfo->storyPopupName.empty();
    LoadImages(episode, isLock);
    episodeName->SetText(Localized(GetEpisodeName(myDrawInfo->episodeName, isLock)));
    episodeNumber->SetText(std::to_string(episode));
    // An episode without a story gets neither button, while the locker below depends on the lock
    // alone.
    playButton->SetActive(!isLock && hasStory);
    lockButton->SetActive(isLock && hasStory);
    lockerRoot->SetActive(isLock);
}

void HeroStoryTabItem::LoadImages(int oneBasedIndex, bool isLock)
{
    const std::string name = HeroStoryDrawInfo::GetIllustName(oneBasedIndex, isLock);
    // A missing picture clears the sprite, or a recycled card would go on showing its former
    // episode.
    illust->SetSprite(Sprite::Exists(name) ? Sprite::Named(name) : nullptr);
}

void HeroStoryTabItem::OnClickPlay()
{
    if (myDrawInfo && !myDrawInfo->storyPopupName.empty()) PopupUtility::ShowByNameAsync(myDrawInfo->storyPopupName).Start();
}

void HeroStoryTabItem::OnClickLock()
{
    if (!myDrawInfo) return;
    // The shake that still runs must end first, or two would turn the lock at once.
    shake.Stop(true);
    shake = ShakeRotation(*lockIcon, {0, 0, 25}, 0.5f, 20, 90)
                .SetEase(EaseKind::OutQuad)
                .OnEnd([icon = lockIcon]
    {
        // The captured icon is weak, since it may be gone when the shake ends.
        if (icon) icon->SetAngle(0);
    });
    AbandonToastMessage();
    toastMessage = ToastMessageAnim::Show(Localized("Clear {0} level to unlock[newline]this episode!", myDrawInfo->episodeUnlockLevel), 38,
                                          lockerRoot, ToastMessageAnim::TextColor::Purple, "", 1);
    Node& toast = toastMessage->GetRootTransform();
    toast.SetPosition(lockerRoot->ToWorld({0, 50, 0}));
}

void HeroStoryTabItem::AbandonToastMessage()
{
    // One that has ended may be another's by now.
    if (toastMessage && toastMessage->GetNode().IsActiveSelf() && toastMessage->GetNode().IsBelow(GetNode())) toastMessage->Abandon();
    toastMessage = nullptr;
}

void HeroStoryTabItem::OnDisabled()
{
    shake.Stop(true);
    toastMessage = nullptr; // it leaves by itself when what it stands on is hidden
}

void HeroStoryTabLastItem::Initialize(int zeroBasedIndex)
{
    GetNode().SetScale(1);
    // After thirteen episodes the index is 13, and the card shows 14.
    episodeNumber->SetText(std::to_string(zeroBasedIndex + 1));
}
