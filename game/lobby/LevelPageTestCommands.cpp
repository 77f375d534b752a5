/*
 * Carries out the testers' commands of the lobby page. Those that open a popup ask
 * CheatElements::ClearTheView() first, which closes the panel that would cover it and also tells
 * whether this is a tester. Those that change coins or hearts, or write to the log, need no clear
 * view and ask Define::IsTesting() directly.
 */
#include "engine/device/Memory.h"
#include "foundation/utility/TimeTracker.h"
#include "foundation/utility/TimeTracks.h"
#include "game/app/diagnostics/CustomLogDrawer.h"
#include "game/data/Define.h"
#include "game/data/Extensions.h"
#include "game/data/Items.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/lobby/CheatElements.h"
#include "game/lobby/LevelPage.h"
#include "game/lobby/NextToPlay.h"
#include "game/lobby/notices/EntitySurveyPopup.h"
#include "game/rewards/CustomHeartController.h"
#include "game/ui/Popup.h"
#include "platform/core/native/NativeInterface.h"
#include "platform/store/Wallet.h"

using namespace Custom;

void LevelPage::TestFunc()
{
    if (CheatElements::ClearTheView()) EntitySurveyPopup::ShowIfCan().Start();
}

void LevelPage::TestFunc2()
{
    static constexpr std::array popupNames{"DailySpinPopup", "DailyRewardPopup", "WinStreakPopup", "BeginnerBundlePopup", "PiggyBankPopup"};
    if (!CheatElements::ClearTheView()) return;
    PopupUtility::QueueByName(popupNames[queueIdx]);
    // Each call by a tester moves on by one name and starts over after the last: from 4 it goes to
    // (4 + 1) % 5 = 0. The index belongs to the page, so a new page begins with the first name
    // again.
    queueIdx = (queueIdx + 1) % popupNames.size();
}

void LevelPage::TestFunc3()
{
    // Goes past NextToPlay::Choices and asks for the next normal level, whatever a feature offers
    // in its place.
    if (CheatElements::ClearTheView()) NextToPlay::Ask(LevelPlayMode::Normal, LevelEpisodeData::NextLevelIndex()).Start();
}

void LevelPage::Add10000Coins()
{
    if (Define::IsTesting()) Q7NPlatform::Store::Wallet::Gain(ItemId::Coin, 10000, "");
}

void LevelPage::ReduceInfinityHeart1Hour()
{
    // An hour is taken away by adding 3600 seconds with a minus sign.
    if (Define::IsTesting()) HeartSystemHelper::AddInfinityTime(-3600, GainFrom::Unknown);
}

void LevelPage::UseHeart()
{
    if (Define::IsTesting()) HeartSystemHelper::UseHeart(1);
}

void LevelPage::ShowSentLog()
{
    if (CheatElements::ClearTheView()) PopupUtility::Show<CustomLogDrawer>();
}

void LevelPage::ResetDailyEvent()
{
    if (Define::IsTesting()) BasePopupHandler::SetHaveEverSeen("DailyEventMainPopup", false);
}

void LevelPage::ShowTimeTrackLog()
{
    if (!Define::IsTesting()) return;
    for (const std::string& times : Q7NModule::Utility::TimeTracks::Latest()) Q7NLogger::Log("{}", times);
}

void LevelPage::ResetPopupOpenRecords() { PopupUtility::ResetPopupRecordsOnDebug(); }

void LevelPage::TestGetRuntimeMemory()
{
    if (!Define::IsTesting()) return;
    // Lives to the end of the method, so it times the query together with the logging.
    const auto tracker = Q7NModule::Utility::ANRLoggingTimeTracker::Get("Get Runtime Memory");
    Q7NLogger::Log("{}", Extensions::ToMegaSize(Memory::AllocatedBytes()));
}

void LevelPage::PrintAvailableRam()
{
    if (Define::IsTesting()) Q7NLogger::Log("Available Ram : {}", Vorteq::NativeInterface::GetAvailableMemoryByMegabytes());
}
