/*
 * Moves a pooled bullet frame by frame and lets it hit tiles. Shot sets it going; before that, and
 * once it is disabled, updates and contacts do nothing. OnUpdate counts arrivals at the edge of
 * the screen and gives the bullet back to the pool when maxBounceCount is reached, while a contact
 * hits the tile without stopping the bullet.
 */
#include "tools/makers/BounceBullet.h"

#include "engine/drawing/Camera.h"
#include "game/levels/CurrentGameData.h"
#include "game/ui/EffectHandler.h"
#include "match3/play/PlayGameController.h"
#include "match3/view/TileView.h"
#include "ui_framework/pools/Pool.h"

namespace Custom
{

REGISTER(BounceBullet)

void BounceBullet::Shot(Vector2 startDirection, float bulletSpeed, bool isBounce)
{
    direction = startDirection;
    speed = bulletSpeed;
    isBounceMode = isBounce;
    isRun = true;
    bounceCount = 0;
}

static bool IsAtTheEdge(Vector2 place) { return place.x < 0.02f || place.x > 0.98f || place.y < 0.02f || place.y > 0.99f; }

void BounceBullet::OnUpdate()
{
    if (!isRun) return;
    constexpr float fading = 0.98f; // of a bounce's push, each frame
    constexpr double bouncePause = 0.1;
    const float length = direction.Length();
    direction = direction.Normalized() * std::max(length * fading, 1.f);
    GetNode().SetPosition(GetNode().Position() + Vector3(direction * (speed * Frame.Delta)));

    const Vector2 place = Camera::Main()->WorldToViewport(GetNode().Position());
    // After a bounce the edge is ignored for 0.1 s, which gives the bullet time to get away from
    // it. One that does not bounce has no such pause: each frame at the edge counts, and with the
    // default of 15 it goes at the fifteenth.
    if (!IsAtTheEdge(place) || Frame.Time < nextBounce) return;
    if (++bounceCount >= maxBounceCount) return Q7NModule::VQPool::Pool::Abandon(GetNode());
    if (!isBounceMode) return;
    BounceFromCollision(place);
    nextBounce = Frame.Time + bouncePause;
}

void BounceBullet::BounceFromCollision(Vector2 place)
{
    // The screen runs from 0 to 1. Within the margin but still on it, at x 0.99 say, nothing is
    // turned and only the push towards the middle applies.
    if (place.x < 0 || place.x > 1) direction.x = -direction.x;
    if (place.y < 0 || place.y > 1) direction.y = -direction.y;
    direction += Vector2((Camera::Main()->GetNode().Position() - GetNode().Position()).Normalized()) * bounceForce;
}

void BounceBullet::OnContactBegan(Collider& other)
{
    const auto* view = other.GetNode().Get<View::TileView>();
    const Ptr<PlayGameController> controller = CurrentGameData::PlayController();
    if (!isRun || !view || !view->GetTile() || !controller) return;
    EffectHandler::CreateEffect("CrashTwoTwo", view->GetNode().Position(), Vector3(1, 1, 1) * (isBounceMode ? 0.2f : 0.5f));
    view->GetTile()->Hit(*controller, HitType::NONE, nullptr).Start();
}

}
