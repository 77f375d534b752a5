/*
 * Decides when planes and marshmallows are shown, by dice on a one-second tick or by counts from
 * Firebase Remote Config. Either way ends in ShowPlane or ShowMarshMellow, which draw on a view
 * made on demand, and both set needCoolDown, which holds back the dice. The tick's timing rests on
 * elapseSeconds, which is set back at each throw.
 */
#include "game/lobby/easter_egg/Manager.h"

#include "engine/animation/Tween.h"
#include "engine/core/Json.h"
#include "engine/core/Random.h"
#include "engine/core/Words.h"
#include "engine/scene/Template.h"
#include "engine/sdk/FirebaseSdk.h"
#include "game/app/Director.h"
#include "game/data/Define.h"
#include "game/data/OnlyOnce.h"
#include "game/lobby/easter_egg/EasterEggView.h"
#include "game/Prelude.h"
#include "platform/analytics/sdk/FirebaseInitializer.h"

namespace EasterEgg
{

static const ListEntry isOfferedToTesters(Director::UserLevelChanged, Director::DebugMode::EasterEggs, []
{
    if (Define::IsTesting()) New<Manager>()->Initialize(New<CustomInitializer>());
});

Task<std::optional<RemoteData>> CustomInitializer::GetRemoteData()
{
    using Q7NPlatform::FirebaseInitializer;
    co_await Frame.Until(FirebaseInitializer::FinishedCheckFirebase);
    if (!FirebaseInitializer::CheckAndFixedFirebase()) co_return std::nullopt;

    FirebaseRemoteConfig& config = FirebaseRemoteConfig::Get();
    // Fetched values count only after Activate, so the order is fixed; the zero TimeSpan asks for
    // fresh values instead of cached ones. A failure in these three calls leaves as an exception,
    // while unreadable JSON below gives nullopt.
    co_await config.SetDefaults({{"planeCount", "0"}, {"marshCount", "0"}}).OrThrow();
    co_await config.Fetch(TimeSpan()).OrThrow();
    co_await config.Activate().OrThrow();

    const std::string text = config.GetValue("developer_only");
    if (IsBlank(text)) co_return std::nullopt;
    try
    {
        RemoteData data;
        FromJson(data, ParseJson(text));
        co_return data;
    }
    catch (const std::exception&)
    {
        Q7NLogger::Log("json 파싱에 실패했습니다 : {}", text);
        co_return std::nullopt;
    }
}

void Manager::DoEverySecond()
{
    if (Define::IsDeploy() && !Define::IsTesting()) return;
    ++elapseSeconds;
    // The first tick passes and shuts the gate behind it; until the delayed call opens it again,
    // ticks only add to elapseSeconds.
    if (std::exchange(checkCoolDown, true)) return;
    DelayedCall(10, [this] { checkCoolDown = false; }).SetTarget(*this);

    if (needCoolDown)
    {
        if (elapseSeconds < LocalData.coolDown) return;
        elapseSeconds = 0;
        // The same look goes on to the dice: elapseSeconds is now 0, and 0 is a multiple of every
        // checkSecond.
        needCoolDown = false;
    }
    // The lower bound of 1 keeps a checkSecond of 0 from dividing by zero.
    if (elapseSeconds % std::max(LocalData.checkSecond, 1) != 0) return;
    elapseSeconds = 0;
    // A probability of 0 never shows anything; 0.01 lets about one throw in a hundred through.
    if (Random::Value() >= LocalData.probability) return;
    if (GetRandomBool()) ShowMarshMellow();
    else ShowPlane();
    needCoolDown = true;
}

void Manager::OnGetRemoteData(const RemoteData& remoteData)
{
    // Both calls share one key for the session, so the first with a count above 0 takes it: 3 and
    // 2 give three planes, 0 and 2 give two marshmallows.
    ShowOnce(remoteData.planeCount, &Manager::ShowPlane);
    ShowOnce(remoteData.marshCount, &Manager::ShowMarshMellow); // only where no planes came
}

void Manager::ShowOnce(int count, void (Manager::*show)())
{
    if (count < 1) return;
    OnlyOnce::DoOnlyOnceThisSession("EasterEgg", [&]
    {
        for (int i = 0; i < count; ++i) (this->*show)();
    });
    needCoolDown = true;
}

void Manager::ShowPlane() { ActiveView().ShowRandomPlain(); }
void Manager::ShowMarshMellow() { ActiveView().ShowMarshMallow(); }

EasterEggView& Manager::ActiveView()
{
    // Also makes a new view when the old one has been destroyed, since the pointer is weak.
    if (!activeView) activeView = Template::Named("EasterEggView")->Make()->Get<EasterEggView>();
    return *activeView;
}

}
