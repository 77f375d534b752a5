/*
 * Gives a player's data the state of somebody who has played before, and marks offers as already
 * shown. The "cleared" command does no more than store a number in the shared settings; at the
 * next start, before the first scene, the AtStart entry takes that number out, caps it and hands
 * it to BeginCleared. HaveSeenAllOffers is not on that path.
 */
#include "sandbox/ClearedLevels.h"

#include "engine/core/Program.h"
#include "game/app/SwitchSceneManager.h"
#include "game/economy/daily_spin/DailySpinData.h"
#include "game/economy/shop/bundles/BundleHelper.h"
#include "game/economy/shop/bundles/StarterBundles.h"
#include "game/economy/shop/piggy_bank/PiggyBankHelper.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/teams/BandMediator.h"
#include "game/lobby/teams/CustomBand.h"
#include "game/ui/BasePopupHandler.h"
#include "platform/core/Platform.h"
#include "platform/core/PlayerPrefsUtil.h"
#include "sandbox/Command.h"
#include "sandbox/Settings.h"

namespace Sandbox
{

using namespace Engine;

void BeginCleared(int level)
{
    Q7NPlatform::Core::PlayerPrefsUtil::SetDateTime("lastPlayed", DateTime::UtcNow());
    SwitchSceneManager::SetFirstLoading(false);
    // Level 0 is a player who has been here but cleared nothing: the two lines above hold for him,
    // the marks below do not.
    if (level <= 0) return;
    LevelEpisodeData::LastGainedRewardLevel = level;
    LevelEpisodeData::LastGainedMilestoneLevel = level;
    BasePopupHandler::SetHaveEverSeen("LuckyStarPopup", true);
    BandMediator::ShownTutorial = level >= CustomBand::UnlockLevel;
    DailySpinUserData spins;
    spins.hasExposedPopup = level >= DailySpinDataContainer().unlockLevel;
    spins.Save();
    Custom::PlayerInfo::SetHighestEnter(level);
    Custom::PlayerInfo::UpdateFirstTryObject(level, true);
}

// Lucky is tested by itself. The test of Hammer stands for all five bundles of the loop and for
// the piggy bank too: while Hammer cannot be bought, none of these is marked.
void HaveSeenAllOffers()
{
    using enum BundleType;
    BeginnerBundleController::shownForceOnThisSession = true;
    if (BundleHelper::CanBuy(Lucky)) BundleHelper::GetController(Lucky)->Data.OnShowForce();
    if (!BundleHelper::CanBuy(Hammer)) return; // the others come later still
    for (const BundleType type : {Hammer, Bomb, HardLevel, SuperHardLevel, Rescue}) BundleHelper::GetController(type)->Data.OnShow();
    PiggyBankData::HaveEverSeenTutorial = true;
    PiggyBankData::ShownPopupOnCanBuy = true;
    PiggyBankData::ShownPopupOnMaxCoin = true;
}

static const Command clearedCommand("cleared", "LEVELS", "has the next game begin as somebody who has cleared so many levels",
                                    [](const Words& words)
{
    Settings::Set("cleared", std::to_string(Command::Number(words[0])));
    return fmt::format("the next start has {} levels cleared", words[0]);
});

static const AtStart beginsAsAskedFor(StartStage::BeforeFirstScene, []
{
    // -1 stands for no request, so that 0 can be asked for.
    const int64_t cleared = Settings::GetNumber("cleared", -1);
    if (cleared < 0) return;
    // Taken out before the work, so that the request counts for one start; left in, it would set
    // the player back at each later one.
    Settings::Set("cleared", "");
    Vorteq::Platform::SetTOSAgreed(true); // or he would not have got so far
    // With a MaxLevel of 3000, a request for 5000 begins at 3000. The smaller is chosen in 64
    // bits, before the cast to int could cut anything off.
    BeginCleared(int(std::min<int64_t>(cleared, LevelEpisodeData::ThemeInfo().MaxLevel)));
});

}
