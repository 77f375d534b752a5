#include "game/events/season_pass/SeasonPassBuyPopup.h"

#include "engine/animation/Tween.h"
#include "game/data/SimpleSound.h"
#include "game/economy/shop/store/StoreSystem.h"
#include "game/levels/CurrentGameData.h"
#include "game/Prelude.h"
#include "match3/play/PlayGameController.h"
#include "platform/store/MarrowbyInstance.h"
#include "ui_framework/input_locks/ScreenLock.h"

using namespace Engine;
using Door = PassEvent::Door;

REGISTER(SeasonPassStartPopup)
REGISTER(SeasonPassBuyPopup)
REGISTER(SeasonPassEndPopup)

// ---- how it goes

void SeasonPassStartPopup::OnWillEnter()
{
    EventStartPopup::OnWillEnter();
    for (const Weak<Node>& step : steps) step->SetScale(0);
    ShowSteps().Start();
}

Task<> SeasonPassStartPopup::ShowSteps()
{
    const Q7NModule::Core::ScreenMultiLock lock;
    Sequence& sequence = Sequence::Make();
    float start = 0;
    for (const Weak<Node>& step : steps)
    {
        sequence.Insert(start, ScaleTo(*step, 1, 0.3f).SetEase(EaseKind::OutBack));
        start += 0.1f;
    }
    co_await sequence.SetTarget(*this).Ended();
}

// ---- the offer

/// Its buyer plays on, also when it was an alarm that ended the level.
static bool IsLevelLost()
{
    const Ptr<Custom::PlayGameController> level = Custom::CurrentGameData::PlayController();
    return level && (level->AllowedMove() == 0 || level->DidTimeBombExploded());
}

auto SeasonPassBuyPopup::Samples() const -> std::vector<Sample>
{
    return {Sample(), Sample({}, [] { PassEvent::Instance().Pretend(29, 60, true); })};
}

void SeasonPassBuyPopup::OnWillEnter()
{
    ShowGoods();
    if (const auto* item = Q7NPlatform::Store::MarrowbyInstance::Instance()->GetShopItemByID(std::string(PassEvent::ShopItemId)))
        price->SetText(item->GetPriceString());
    moves->SetActive(IsLevelLost());
    GiveThanks(PassEvent::Instance().HasPass());
}

void SeasonPassBuyPopup::ShowGoods()
{
    offered = PassEvent::Instance().GoldenGifts();
    goods->SetDrawers(offered, 1);
}

void SeasonPassBuyPopup::GiveThanks(bool isBought)
{
    for (const Weak<Node>& part : offer) part->SetActive(!isBought);
    for (const Weak<Node>& part : thanks) part->SetActive(isBought);
    if (!isBought) return;
    PassEvent::Instance().AreThanksDue = false;
    SimpleSound::Play("pass_unlocked");
}

/// Since the popup has opened, a purchase that was waiting for approval may have come, or the season's end.
void SeasonPassBuyPopup::OnClickBuy()
{
    const PassEvent& pass = PassEvent::Instance();
    if (pass.HasPass() || pass.IsTooLateForPass()) return Close();
    if (pass.GoldenGifts() != offered) return ShowGoods(); // he sees first that it brings less now
    const auto giveThanks = [self = Weak<SeasonPassBuyPopup>(this)]
    {
        if (self) self->GiveThanks(true);
    };
    StoreSystem::BuyItem(
        std::string(PassEvent::ShopItemId),
        {.where = "iap_SeasonPassBuyPopup", .callbackAfterGive = giveThanks, .showGainAnimation = false, .showSuccessPopup = false})
        .Start();
}

// ---- the end of a season

auto SeasonPassEndPopup::Samples() const -> std::vector<Sample>
{
    return {Sample({}, [] { PassEvent::Instance().Pretend(40, 60, false); }),
            Sample({}, [] { PassEvent::Instance().Pretend(25, 180, true); })};
}

/// They are the player's from here on, however this popup closes.
void SeasonPassEndPopup::TakeGifts()
{
    PassEvent& pass = PassEvent::Instance();
    AddTogether(taken, pass.TakeAll());
    gifts->SetDrawers(taken, 1);
    constexpr float room = 560, roomForOne = 132, largest = 0.85f, inTwoRows = 0.6f;
    gifts->GetNode().SetScale(std::clamp(room / (roomForOne * float(taken.size())), inTwoRows, largest));
    const bool canGetMore = pass.Count(Door::NeedsPass) > 0;
    passButton->SetActive(canGetMore);
    farewell->SetActive(!canGetMore);
}

Task<> SeasonPassEndPopup::Buy()
{
    const Weak<SeasonPassEndPopup> self(this);
    co_await PopupUtility::ShowAsync<SeasonPassBuyPopup>();
    if (self) TakeGifts();
}
