#pragma once

#include "game/events/common/ContestPopups.h"
#include "game/events/common/ContestViews.h"
#include "game/events/hero_rush/HeroRush.h"
#include "game/lobby/rankings/RankedList.h"
#include "game/ui/bubbles/HoverBubble.h"
#include "game/ui/tutorial/SequentialTutorialPopup.h"

namespace Custom
{

/// Asks the player to join, and answers true once he is in. The back key joins too.
class HeroRushJoinPopup final : public Popup<Nothing, bool>
{
    DESCRIBE(HeroRushJoinPopup, BasePopupHandler, OnClickContinue)

public:
    void HandleEscapeKey() override { OnClickContinue(); }
    void OnClickContinue() { Join().Start(); }
    std::vector<Sample> Samples() const override;

private:
    Task<> Join();

    bool wasAskedForName = false;
};

/// The chest of one of the first places, and who holds it now. A tap shows what it holds.
class HeroRushRewardChestView final : public Component
{
    DESCRIBE(HeroRushRewardChestView, Component, rank, holder, score, plate, ownPlate, ShowRewardBubble)

public:
    void SetData(Ptr<const Contest::Row> row); // null while nobody holds it
    void ShowRewardBubble();

private:
    int rank = 1;
    ScreenSide side = ScreenSide::Middle; // its holder's
    Weak<Text> holder, score;
    Weak<Node> plate, ownPlate;
};

/// The chests, and below them the whole group, which it follows. A tap on a rival leads to his team. Who has no group at hand shows none:
/// then it asks for the player's.
class HeroRushStandings final : public Component
{
    DESCRIBE(HeroRushStandings, Component, chests, list, teamBubble, loading, disconnected)

public:
    void Show(Ref<Contest::Group> shown);

protected:
    void OnCreated() override;

private:
    Task<> Load();
    void Fill(RankedRow& row, int index);
    void OnScrolled();

    std::vector<Weak<HeroRushRewardChestView>> chests;
    Weak<RankedList> list;
    Weak<HoverBubble> teamBubble;
    Weak<Node> loading, disconnected;
    Ref<Contest::Group> group;
    float lastTick = 0;
};

/// While it runs.
class HeroRushMainPopup final : public Popup<ContestResult>
{
    DESCRIBE(HeroRushMainPopup, BasePopupHandler, standings, infoButton, OnClickInfo, AddBadge)

public:
    void OnWillEnter() override;
    bool HandleClickOutside() const override { return true; }
    std::vector<Sample> Samples() const override;
    void OnClickInfo();
    Task<> AddBadge(); // a level more, for testers

private:
    Weak<HeroRushStandings> standings;
    Weak<Node> infoButton;
};

/// When it is over: with the prize that he can claim. The back key leaves all for the next time.
class HeroRushResultPopup final : public Popup<ContestResult>
{
    DESCRIBE(HeroRushResultPopup, BasePopupHandler, standings, claimButton, closeButton, smallCloseButton, OnClickClaim)

public:
    void OnWillEnter() override;
    Task<> OnClickClaim();
    void OnClickClose() override;
    std::vector<Sample> Samples() const override;

private:
    Weak<HeroRushStandings> standings;
    Weak<Node> claimButton, closeButton, smallCloseButton;
};

class HeroRushGainItemPopup final : public ContestPrizePopup
{
    DESCRIBE(HeroRushGainItemPopup, ContestPrizePopup)

public:
    HeroRushGainItemPopup() : ContestPrizePopup({"02", "05", "09", "10"}) {}
    void OnWillEnter() override;
    std::vector<Sample> Samples() const override;

private:
    size_t Opening() const override; // by how much is in the chest
};

class HeroRushTutorialPopup final : public SequentialTutorialPopup
{
    DESCRIBE(HeroRushTutorialPopup, SequentialTutorialPopup)
};

}
