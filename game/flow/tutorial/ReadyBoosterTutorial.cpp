/*
 * Hands out the lesson's boosters and refreshes their buttons, with one saved flag shared between
 * the check and the gift.
 */
#include "game/flow/tutorial/ReadyBoosterTutorial.h"

#include "game/boosters/BoosterHelper.h"
#include "game/boosters/buttons/ReadyBoosterHandler.h"
#include "game/data/Define.h"
#include "game/rewards/RewardManager.h"
#include "platform/store/Wallet.h"

bool ReadyBoosterTutorial::CanShowReadyBoosterTutorial(int levelIndex)
{
    return levelIndex == Level && (Define::IsEditor() || !IsShownReadyBoosterTutorial());
}

void ReadyBoosterTutorial::GainReadyBoosterTutorialReward()
{
    // Saved under the key that TutorialManager::IsCleared builds for READY and level 7, so both
    // read the same flag.
    IsShownReadyBoosterTutorial = true;
    for (const BoosterType type : BoosterData::ReadyBoosterTypes)
    {
        const std::string_view itemId = BoosterHelper::GetBoosterItemId(type);
        // A player who owns 3 of a booster gets none and one who owns 0 gets 1; the editor gives 1
        // in both cases.
        if (Q7NPlatform::Store::Wallet::GetItemCount(itemId) != 0 && !Define::IsEditor()) continue;
        RewardManager::GiveReward({RewardInfoType::COUNT, itemId, 1}, false, "Tutorial");
        if (const auto button = BoosterHelper::GetBoosterButton(type).As<ReadyBoosterHandler>()) button->UpdateBooster();
    }
}

void ReadyBoosterTutorial::OnEndReadyBoosterTutorial()
{
    for (const BoosterType type : BoosterData::ReadyBoosterTypes)
        if (const auto button = BoosterHelper::GetBoosterButton(type).As<ReadyBoosterHandler>()) button->OnEndTutorial();
}
