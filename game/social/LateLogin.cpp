// Who started without a network has no session, and so neither a team nor rankings. The game logs in as soon as there is a network and
// he is in the lobby; not in a level, since a login may bring another save from the cloud. Who started in a level, and has played on
// another phone meanwhile, chooses between the two saves when he comes to the lobby: until then nothing is uploaded. So does he whose line
// broke before he could be asked, and he whose uploads are refused since another phone of his has synced.
#include "engine/core/Program.h"
#include "game/app/Director.h"
#include "game/cloud_save/DataSyncMediator.h"
#include "game/lobby/Lobby.h"
#include "game/Prelude.h"
#include "platform/account/SocialSignIn.h"
#include "platform/account/TalvorHelper.h"
#include "platform/cloud_save/LustraneHelper.h"

namespace Custom
{

using Q7NPlatform::Lustrane::LustraneHelper;
using Q7NPlatform::Talvor::LoginResult, Q7NPlatform::Talvor::LoginState, Q7NPlatform::Talvor::SocialSignIn,
    Q7NPlatform::Talvor::TalvorHelper;

static void LogInLate()
{
    const bool hasNoSession = TalvorHelper::IsInitFinished() && TalvorHelper::CurrentState() == LoginState::Disconnected;
    if (hasNoSession && Lobby::Instance && Director::IsNetworkOK()) TalvorHelper::ManualInitAsync().Start();
}

static bool hasFreshLine = true; // a service that stays silent is not asked again at each entry

static void SyncLate()
{
    if (!Director::IsNetworkOK() || !TalvorHelper::IsReady() || !LustraneHelper::IsAllowedDataSync()) return;
    if (TalvorHelper::IsSocialLoggedIn() && std::exchange(SocialSignIn::IsUnanswered, false)) DataSyncMediator::AskAgain().Start();
    else if (LustraneHelper::HasOpenConflict() || (LustraneHelper::WasCutOff() && std::exchange(hasFreshLine, false)))
        LustraneHelper::SyncWithInitLoginResult(LoginResult::Success, TalvorHelper::LoggedInType()).Start();
}

static void OnNetwork(bool isReachable)
{
    hasFreshLine |= isReachable;
    LogInLate();
    if (Lobby::Instance) SyncLate();
}

static const ListEntry logsInAfterALevel(Lobby::AfterEntrySteps, 0, LogInLate);
static const ListEntry syncsAfterALevel(Lobby::AfterEntrySteps, 5, SyncLate);
static const AtStart logsInWithTheNetwork(StartStage::BeforeFirstScene, [] { Director::OnNetworkStatusChanged.Add(OnNetwork); });

}
