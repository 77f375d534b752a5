/*
 * Checks how rewards are booked, without playing a screen. GiveRewards carries on past an entry
 * that it cannot place, while Claim does the whole or nothing, its mark included. Gains that still
 * wait for their animation are counted apart from the wallet, by item and origin. The last test
 * fixes the captions and the JSON form.
 */
#include "game/app/LocalizationMediator.h"
#include "game/rewards/RewardManager.h"
#include "tests/game/economy/Owning.h"
#include "tests/GameTest.h"

namespace
{

using namespace Engine;

TEST(RewardsTest, EachGoesWhereItIsKept)
{
    Own("heart", 1);
    Own("coin", 0);
    EXPECT_TRUE(RewardManager::GiveRewards({RewardInfo::HeartCount(2), RewardInfo::Line(2)}, MarrowbyStatus::EARN, "test"));
    EXPECT_TRUE(RewardManager::GiveIapReward({.rewards = {{"coin", 500}, {"heart_infinity", 60}}}, "test").empty());
    // Timed coins have no keeper, so the result is false, but the coin after them is still given:
    // 0 + 500 + 1 = 501.
    EXPECT_FALSE(RewardManager::GiveRewards({{RewardInfoType::TIME, "coin", 5}, RewardInfo::Coin(1)}, MarrowbyStatus::EARN, "test"));
    EXPECT_EQ(HeartSystemHelper::GetCurrentHeartCount(), 3);
    EXPECT_EQ(Wallet::GetItemCount("liner"), 2);
    EXPECT_EQ(Wallet::GetItemCount("coin"), 501);
    // Unlimited hearts are kept as a time span, here 60 minutes, and not as a count in the wallet.
    EXPECT_EQ(Wallet::GetItemCount("heart_infinity"), 0);
    EXPECT_NEAR(HeartSystemHelper::GetInfinityTimeSpan().TotalMinutes(), 60, 0.1);
}

TEST(RewardsTest, AClaimIsMarkedAndBookedOrNeither)
{
    Own("coin", 0);
    int marks = 0;
    const RewardClaim claim{{RewardInfo::Coin(100), {RewardInfoType::TIME, "sunshine", 5}}, "test", GainWhere::Survey};
    EXPECT_FALSE(RewardManager::Claim(claim, [&] { ++marks; })) << "nobody keeps sunshine";

    int minutes = 0;
    // From here on sunshine has a keeper, so the claim refused above can go through.
    const ListEntry keepsSunshine(RewardManager::TimeHandlers, "sunshine", [&](int minute) { minutes += minute; });
    const ExpectedFailure expected("no mark");
    // A mark that throws makes the claim fail with nothing kept. The sums below therefore come
    // from the last call alone: one mark, 5 minutes and 100 coins.
    EXPECT_FALSE(RewardManager::Claim(claim, [] { throw std::runtime_error("no mark"); }));
    EXPECT_TRUE(RewardManager::Claim(claim, [&] { ++marks; }));
    EXPECT_EQ(std::tuple(marks, minutes, Wallet::GetItemCount("coin")), std::tuple(1, 5, 100));
    EXPECT_EQ(GainAnimateHelper::GetTotalCachedItemCount("coin"), 100);
    EXPECT_EQ(GainAnimateHelper::GetTotalCachedItemCount("sunshine"), 0);
}

TEST(RewardsTest, PendingGainsAddUpAndAreReleasedByOrigin)
{
    GainAnimateHelper::CacheNeedAnimateRewards({RewardInfo::Coin(100), RewardInfo::Coin(100)}, GainWhere::Store);
    GainAnimateHelper::CacheNeedAnimateReward(RewardInfo::Coin(7), GainWhere::Common);
    // Takes 150 of the 200 pending for Store, which leaves 50 + 7 = 57.
    GainAnimateHelper::ReduceCachedReward("coin", 150, GainWhere::Store);
    EXPECT_EQ(GainAnimateHelper::GetTotalCachedItemCount("coin"), 57);
    // Asks for 150 again with 50 left: Store stops at zero, and the 7 of Common are untouched.
    GainAnimateHelper::ReduceCachedReward("coin", 150, GainWhere::Store);
    EXPECT_EQ(GainAnimateHelper::GetTotalCachedItemCount("coin"), 7);
    EXPECT_FALSE(GainAnimateHelper::NeedAnimate(GainWhere::Store));
}

TEST(RewardsTest, CaptionsAndStoredForm)
{
    LocalizationMediator::Initialize();
    // A zero part is dropped beside another one, so 120 minutes read "2h" and 90 read "1h 30m",
    // but zero alone still reads "0m".
    const std::pair<RewardInfo, const char*> cases[] = {{RewardInfo::Coin(500), "500"},
                                                        {RewardInfo::Hammer(3), "x3"},
                                                        {RewardInfo::HeartInfinite(0), "0m"},
                                                        {RewardInfo::HeartInfinite(45), "45m"},
                                                        {RewardInfo::InfiniteBomb(120), "2h"},
                                                        {RewardInfo::HeartInfinite(90), "1h 30m"},
                                                        {RewardInfo::Create("dailySpin", 3), "3 Spin"}};
    for (const auto& [reward, caption] : cases) EXPECT_EQ(reward.Caption(), caption);
    // Compared as text, so the order of the keys counts too. The type is written as a number, so
    // renumbering it would change the stored form.
    EXPECT_EQ(boost::json::serialize(ToJson(RewardInfo::Create("line_infinity", 30))), R"({"itemId":"line_infinity","type":1,"count":30})");
}

}
