/*
 * Sends planes and marshmallows across the screen, and lets a tester collect coins by a click. The
 * view makes each flier from a template at a random point, gives it a random size and starts its
 * tween; DestroyAfter then removes the node when the tween ends, so the view keeps no list of
 * them. The coin getter works apart from the view, through its own button.
 */
#include "game/lobby/easter_egg/EasterEggView.h"

#include "engine/animation/Animation.h"
#include "engine/animation/Tween.h"
#include "engine/scene/Template.h"
#include "game/data/Define.h"
#include "game/data/Items.h"
#include "game/rewards/CoinStatusBarHandler.h"
#include "game/rewards/GainCoinAnimator.h"
#include "platform/store/Wallet.h"
#include "ui_framework/pools/Pool.h"

using Q7NModule::VQPool::Pool;

namespace EasterEgg
{

REGISTER(EasterEggView)
REGISTER(EasterEggCoinGetterObject)

static Node& AnyOf(const std::vector<Weak<Node>>& points) { return *points.at(size_t(Random::Range(0, int(points.size())))); }

static void DestroyAfter(Tween& flight, Node& node)
{
    // The tween holds the node weakly: if the node has gone before the end, there is nothing left
    // to destroy.
    flight.OnEnd([flier = Weak<Node>(&node)]
    {
        if (flier) flier->Destroy();
    });
}

void EasterEggView::ShowRandomPlain()
{
    const bool isToTheLeft = GetRandomBool(), isSmall = GetRandomBool();
    const Ref<Node> plane = Template::Named(isSmall ? smallPlane : bigPlane)->Make(AnyOf(isToTheLeft ? rightPoints : leftPoints));
    plane->SetLocalPosition({});
    // Only now, after it was placed at its start, does the plane get the far point as its parent;
    // the flight to local zero therefore ends at that point.
    plane->SetParent(AnyOf(isToTheLeft ? leftPoints : rightPoints));

    // The big plane is shown at half scale: 0.6 to 1.4, against 1.2 to 2.8 for the small one.
    const float size = (isSmall ? 1 : 0.5f) * Random::Range(1.2f, 2.8f);
    // A negative x mirrors a plane that would fly backwards: a small one bound for the right gets
    // -size, a big one bound for the right keeps size.
    plane->SetScale({isSmall == isToTheLeft ? size : -size, size, size});
    DestroyAfter(MoveLocalTo(*plane, Vector3(), Random::Range(10.f, 20.f)), *plane);
}

void EasterEggView::ShowMarshMallow()
{
    const Ref<Node> marsh = Template::Named(miniMarsh)->Make(AnyOf(marshPoints));
    marsh->SetLocalPosition({Random::Range(-50.f, 50.f), Random::Range(-50.f, 50.f), 0});
    marsh->SetScale(Random::Range(3.f, 7.f));
    marsh->SetAngle(Random::Range(-15.f, 15.f));
    Ptr<Animation>(marsh->Get<Animation>())->SetTrigger(fmt::format("{0}pop", Random::Range(2, 5)));
    DestroyAfter(JumpLocalTo(*marsh, {}, Random::Range(250.f, 600.f), 1), *marsh);
}

void EasterEggCoinGetterObject::OnCreated()
{
    if (!button) button = GetNode().Get<Button>();
    button->SetEnabled(Define::IsTesting());
    if (Define::IsTesting()) button->Clicked.Add(*this, &EasterEggCoinGetterObject::OnClick);
}

void EasterEggCoinGetterObject::OnClick()
{
    if (Define::IsTesting()) GiveCoins().Start();
}

Task<> EasterEggCoinGetterObject::GiveCoins()
{
    const int count = Random::Range(2, 5);
    // The coins are booked before anything moves; the flying ones only show the gain.
    Q7NPlatform::Store::Wallet::Gain(ItemId::Coin, count, "");
    for (int i = 0; i < count; ++i)
    {
        const Weak<GainCoinAnimator> coin = Pool::GetItem<GainCoinAnimator>("GainCoin");
        Sequence& appearing = coin->OnAppear(GetNode().Position());
        appearing.Join(coin->DoJump(1)).OnComplete([coin] { Pool::Abandon(coin->GetNode()); });
    }

    // Off while the object shrinks, so that a second click cannot pay again.
    button->SetEnabled(false);
    co_await ScaleTo(GetNode(), 0, 0.15f).SetEase(Ease(EaseKind::InBack, 3)).Ended();
    // The button is held weakly and may have gone during the wait.
    if (button) button->SetEnabled(true);
    CoinStatusBarHandler::RefreshAll();
}

}
