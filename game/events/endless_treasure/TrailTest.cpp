/*
 * Walks the gift trail a hundred gifts far from a fresh start, and fails when a free gift is
 * refused. The progress lives in the one shared trail, so it is wiped before the run and again
 * after it. Each step looks up its gift by the received count, so a step that did not raise the
 * count would meet the same gift again.
 */
#include "game/economy/shop/store/StoreSystem.h"
#include "game/events/common/SeasonTest.h"
#include "game/events/endless_treasure/EndlessTreasure.h"
#include "game/levels/PlayerInfo.h"

using Custom::PlayerInfo;

namespace
{

struct EndlessTreasureTestHelper : FeatureTest<EndlessTreasureTestHelper>
{
    DESCRIBE(EndlessTreasureTestHelper, void, IsTestSuccess, TestProgress)

public:
    static void TestProgress() // a hundred gifts, also those that are sold
    {
        Run("Pending :: 끝없는 보물 언락 및 진행 테스트 시작", []
        {
            ResetAll();
            PlayerInfo::SetHighestClear(5, true);
            PlayerInfo::SetHighestClear(100);
            for (int i = 0; i < 100; ++i) Receive();
            ResetAll();
        });
    }

private:
    static EndlessTreasure& Trail() { return EndlessTreasure::Instance(); }

    static void ResetAll()
    {
        GoToSeason(Trail());
        Trail().ResetReceived();
    }

    static void Receive()
    {
        const EndlessTreasure::Gift gift = Trail().GetReward(Trail().GetReceivedCount());
        const auto isForSomeTime = [](const RewardInfo& reward) { return reward.type == RewardInfoType::TIME; };
        // This goes before the question of a sale, so a sold gift of nothing but time is only
        // marked too, and so is one with no rewards. Time mixed with coins is really taken.
        if (std::ranges::all_of(gift.rewards, isForSomeTime)) Trail().SetReceived(); // its time would run on in later tests
        else if (gift.IsSold()) StoreSystem::GiveItem(gift.ShopItem(), "test");
        else if (!Trail().TakeFreeGift()) throw std::runtime_error("the gift cannot be taken");
    }
};

}

REGISTER(EndlessTreasureTestHelper, {"Driver", "IsTestSuccess"}, {"Driver", "TestProgress"})
