// What the pass has to say in a level: what giving up would cost, and that it brings five moves.

#include "engine/text/Text.h"
#include "game/analytics/LogHelper.h"
#include "game/economy/shop/bundle_views/BannerStrip.h"
#include "game/economy/shop/store/StoreData.h"
#include "game/events/season_pass/SeasonPassBuyPopup.h"
#include "game/events/season_pass/SeasonPassMainPopup.h"
#include "game/flow/level_popups/ContinuePopup.h"
#include "game/flow/level_popups/fail_info/FailInfo.h"
#include "game/levels/CurrentGameData.h"

namespace
{

bool WouldEarnKey() { return Custom::CurrentGameData::Kind().isOfTheMap && PassEvent::Instance().CanEarn(); }

class SeasonPassFailInfo final : public FailInfo
{
    DESCRIBE(SeasonPassFailInfo, FailInfo)

public:
    bool CanShow() const override { return WouldEarnKey(); }
};

/// This very level's key would have opened the door that the player has seen to be next.
class SeasonPassFailInfoAdditional final : public FailInfo
{
    DESCRIBE(SeasonPassFailInfoAdditional, FailInfo, goal)

public:
    bool CanShow() const override
    {
        const PassEvent& pass = PassEvent::Instance();
        return WouldEarnKey() && pass.Keys() + 1 == pass.Ladder().GoalBefore(NextDoor() + 1);
    }
    void Redraw() override { goal->SetText(fmt::format("{0}/{0}", PassEvent::Instance().Ladder().GetTier(NextDoor()).goal)); }

private:
    static int NextDoor()
    {
        const PassEvent& pass = PassEvent::Instance();
        return pass.Ladder().ShownStepAt(pass.Record().ShownKeys());
    }

    Weak<Text> goal;
};

/// Beside the offer to continue a level.
class PassBanner final : public Component
{
    DESCRIBE(PassBanner, Component, OnClick)

public:
    void OnClick() { SeasonPassMainPopup::Sell().Start(); }
};

REGISTER(SeasonPassFailInfo)
REGISTER(SeasonPassFailInfoAdditional)
REGISTER(PassBanner)

const ListEntry warnsOfKey(FailInfo::Lines, FailInfoOrder::SeasonPass, [] { return "SeasonPassFailInfo"; });
const ListEntry warnsOfDoor(FailInfo::AdditionalLines, FailInfoOrder::SeasonPass, [] { return "SeasonPassFailInfoAdditional"; });
/// For levels with moves: its buyer plays on. Payers see it before the rescue, others after it.
auto SellsMoves(int place, bool toPayers)
{
    return ListEntry(BannerStrip::Banners, place, [=](BannerStrip::Host host) -> std::optional<std::string>
    {
        if (host != BannerStrip::Host::ContinuePopup || !Custom::CurrentGameData::PlayController()) return std::nullopt;
        if (StoreData::IsRich() != toPayers || !PassEvent::Instance().IsPassOnSale()) return std::nullopt;
        return "SeasonPassBanner";
    });
}
/// The buyer is thanked, and sees the doors open that he has paid for.
Task<> ShowDoorsOfBuyer(Cancellation::Token whileOffered)
{
    const auto areOpen = PopupUtility::IsOpening<SeasonPassMainPopup>;
    co_await Frame.Until([] { return !PopupUtility::IsOpening<SeasonPassBuyPopup>(); }, whileOffered);
    co_await Frame.Until([=, frames = 60]() mutable { return areOpen() || frames-- == 0; }, whileOffered);
    if (!areOpen()) LogHelper::SendAssertLog("ContinuePopup.HandleContinueBySeasonPass", "SeasonPassMainPopup not opened in 1 sec");
    co_await Frame.Until([=] { return !areOpen(); }, whileOffered);
}
const ListEntry bringsMoves(ContinuePopup::BringsMoves, PassEvent::ShopItemId, ShowDoorsOfBuyer);
const auto leads = SellsMoves(10, true), follows = SellsMoves(20, false);

}
