/*
 * Sends copies of the mold out around a point and then on to the heap, each by a sequence of its
 * own that ends by destroying the coin and raising the shown count.
 */
#include "game/flow/level_popups/widgets/CoinShower.h"

#include "engine/animation/Tween.h"
#include "game/data/SimpleSound.h"

REGISTER(CoinShower)

void CoinShower::Rain(int amount, Vector3 from)
{
    constexpr int mostCoins = 14;
    constexpr float flight = 0.55f;
    // An amount of 0 makes no coins and leaves the count as it was.
    const int count = std::min(amount, mostCoins);
    Node& air = *mold->Parent();
    const Vector3 start = air.ToLocal(from), goal = air.ToLocal(heap->Position());
    for (int i = 0; i < count; ++i)
    {
        const Ref<Node> coin = mold->Copy(air);
        coin->SetLocalPosition(start);
        coin->SetScale(0);
        coin->SetActive(true);
        const float angle = 2.4f * float(i); // each finds the widest gap
        const Vector3 out = start + Vector3(std::cos(angle) * 235, std::sin(angle) * 150 + 30, 0);
        // The waits grow by 0.05 seconds, so the coins land one by one. Each carries the sum up to
        // itself: an amount of 100 in 14 coins shows 7 at the first landing and exactly 100 at the
        // last.
        Sequence::Make()
            .Append(MoveLocalTo(*coin, out, 0.3f).SetEase(EaseKind::OutCubic))
            .Join(ScaleTo(*coin, 1, 0.2f))
            .Wait(0.05f * float(i))
            .Append(MoveLocalTo(*coin, goal, flight).SetEase(EaseKind::InBack))
            .Join(RotateTo(*coin, 360, flight))
            .SetTarget(*this)
            .OnComplete([this, landed = Weak<Node>(coin), sum = amount * (i + 1) / count]
        {
            landed->Destroy();
            Land(sum);
        });
    }
}

void CoinShower::Land(int sum)
{
    countText->SetText(std::to_string(sum));
    SimpleSound::Play("coin_use");
    // Landings come faster than the 0.2 seconds of a pulse, so the one under way is stopped first.
    Tweens::KillTarget(*heap);
    heap->SetScale(1.2f);
    ScaleTo(*heap, 1, 0.2f);
}
