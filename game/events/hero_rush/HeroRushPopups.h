#pragma once

#include "game/events/hero_rush/HeroRush.h"
#include "game/lobby/rankings/RankingRow.h"
#include "game/rewards/GainItemAnimatePopup.h"
#include "game/ui/bubbles/HoverBubble.h"
#include "game/ui/tutorial/SequentialTutorialPopup.h"
#include "ui_framework/widgets/TableView.h"

class CountdownText;

namespace Custom
{

/// Asks the player to join, and answers true once he is in. The back key joins too.
class HeroRushJoinPopup final : public Popup<Nothing, bool>
{
    DESCRIBE(HeroRushJoinPopup, BasePopupHandler, timer, OnClickContinue)

public:
    void OnWillEnter() override;
    void HandleEscapeKey() override { OnClickContinue(); }
    void OnClickContinue() { Join().Start(); }

private:
    Engine::Task<> Join();

    Engine::Weak<CountdownText> timer;
    bool wasAskedForName = false;
};

/// The chest of one of the first places, and who holds it now. A tap shows what it holds.
class HeroRushChest final : public Engine::Component
{
    DESCRIBE(HeroRushChest, Engine::Component, rank, holder, score, plate, ownPlate, ShowPrize)

public:
    void SetHolder(Engine::Ptr<const Contest::Row> row); // null while there is none
    void ShowPrize();

private:
    int rank = 1;
    Engine::Weak<Engine::Text> holder, score;
    Engine::Weak<Engine::Node> plate, ownPlate;
};

/// The chests, and below them the whole group, where a tap offers a rival's team. While the player's row is further down it lies over the
/// list's lower edge.
class HeroRushStandings final : public Engine::Component
{
    DESCRIBE(HeroRushStandings, Engine::Component, chests, table, myRow, teamBubble)

public:
    void Show(Engine::Ref<Contest::Group> shown);

protected:
    void OnCreated() override;

private:
    Engine::Ptr<Engine::Node> MakeRow(int index);
    Engine::Ptr<Contest::Row> Mine() const;
    void OnScrolled(float to);

    std::vector<Engine::Weak<HeroRushChest>> chests;
    Engine::Weak<Q7NModule::UI::Extensions::TableView> table;
    Engine::Weak<RankingRow> myRow;
    Engine::Weak<HoverBubble> teamBubble;
    Engine::Ref<Contest::Group> group;
    float lastTick = 0;
};

class HeroRushMainPopup final : public Popup<Engine::Ref<Contest::Group>>
{
    DESCRIBE(HeroRushMainPopup, BasePopupHandler, standings, timer, infoButton, OnClickInfo)

public:
    void OnWillEnter() override;
    void OnDidEnter() override;
    bool HandleClickOutside() const override { return true; }
    std::vector<Sample> Samples() const override;
    void OnClickInfo();

private:
    Engine::Task<> ShowTheRules();

    Engine::Weak<HeroRushStandings> standings;
    Engine::Weak<CountdownText> timer;
    Engine::Weak<Engine::Node> infoButton;
};

struct HeroRushResult
{
    Engine::Ref<Contest::Group> standings;
    bool hasPrize = false; // for the player
};

class HeroRushResultPopup final : public Popup<HeroRushResult>
{
    DESCRIBE(HeroRushResultPopup, BasePopupHandler, standings, claimButton, closeButton)

public:
    void OnWillEnter() override;
    std::vector<Sample> Samples() const override;

private:
    Engine::Weak<HeroRushStandings> standings;
    Engine::Weak<Engine::Node> claimButton, closeButton;
};

struct HeroRushPrize
{
    int rank = 1;
    RewardInfos rewards; // booked, and pending
};

/// The chest of his place jumps and bursts open; the claim flies home what was in it.
class HeroRushGainItemPopup final : public Popup<HeroRushPrize, Nothing, GainItemPopupBase>
{
    DESCRIBE(HeroRushGainItemPopup, GainItemPopupBase, description, medal, chests, claimButton, rewardRoot, OnClaimItem)

public:
    void OnWillEnter() override;
    void OnDidEnter() override { OpenChest().Start(); }
    void OnWillLeave() override;
    std::vector<Sample> Samples() const override;
    void OnClaimItem();

private:
    Engine::Task<> OpenChest();
    Engine::Task<> SetDrawerToNormalSize(std::vector<Engine::Weak<RewardDrawer>>) override { return Engine::Task<>::Done(); }

    Engine::Weak<Engine::Text> description;
    Engine::Weak<Engine::Image> medal;
    std::vector<Engine::Weak<Engine::Animation>> chests; // by rank
    Engine::Weak<Engine::Node> claimButton, rewardRoot;
};

class HeroRushTutorialPopup final : public SequentialTutorialPopup
{
    DESCRIBE(HeroRushTutorialPopup, SequentialTutorialPopup)
};

}
