/*
 * Gives the story's list two kinds of recycled card behind one interface: an episode's card and
 * the one that closes the list. Initialize takes the position, counted from 0, and the card turns
 * it into the episode number, counted from 1.
 */
#pragma once

#include "engine/animation/Tween.h"
#include "engine/drawing/Image.h"
#include "engine/text/Text.h"
#include "game/lobby/story/HeroStoryData.h"
#include "game/Prelude.h"
#include "ui_framework/pools/Recycler.h"

class ToastMessageAnim;

class IHeroStoryTabItem
{
public:
    virtual ~IHeroStoryTabItem() = default;
    // Cards are reused, so an implementation has to set whatever an earlier position may have left
    // behind.
    virtual void Initialize(int zeroBasedIndex) = 0;
};

/// An episode's card.
class HeroStoryTabItem : public Q7NModule::VQPool::Recycler, public IHeroStoryTabItem
{
    DESCRIBE(HeroStoryTabItem, Q7NModule::VQPool::Recycler, illust, episodeName, episodeNumber, playButton, lockButton, lockerRoot,
             lockIcon, OnClickPlay, OnClickLock)

public:
    static constexpr std::string_view NewHeroEpisodeTitle = "New Hero";

    /// Who the new hero is stays a secret while his episode is locked.
    static std::string_view GetEpisodeName(std::string_view episodeNameText, bool isLock);

    void Initialize(int zeroBasedIndex) override;
    void OnClickPlay();
    void OnClickLock();

protected:
    void OnDisabled() override;

private:
    void LoadImages(int oneBasedIndex, bool isLock);
    void AbandonToastMessage();

    Weak<Image> illust;
    Weak<Text> episodeName, episodeNumber;
    Weak<Node> playButton, lockButton, lockerRoot, lockIcon;

    const HeroStoryDrawInfo* myDrawInfo = nullptr; // the table's, which stays
    // Weak, as the toast may end, or serve another owner, while this still points to it.
    Weak<ToastMessageAnim> toastMessage;
    // One slot for the lock's shake, so that a new tap or OnDisabled can stop it.
    AnimationSlot shake;
};

/// After the last episode: there is more to come.
class HeroStoryTabLastItem : public Q7NModule::VQPool::Recycler, public IHeroStoryTabItem
{
    DESCRIBE(HeroStoryTabLastItem, Q7NModule::VQPool::Recycler, episodeNumber)

public:
    void Initialize(int zeroBasedIndex) override;

private:
    Weak<Text> episodeNumber;
};
