#pragma once

#include "engine/physics/Collider.h"
#include "ui_framework/pools/Recycler.h"

namespace Custom
{

/// Flies straight over the level and hits each tile that it touches. One that bounces comes back from the edges of the screen, for a
/// moment faster than it was.
class BounceBullet final : public Q7NModule::VQPool::Recycler, public Engine::IContact
{
    DESCRIBE(BounceBullet, Q7NModule::VQPool::Recycler, bounceForce, maxBounceCount)

public:
    void Shot(Engine::Vector2 startDirection, float bulletSpeed, bool isBounce); // in points a second
    bool IsRun() const { return isRun; }

    void OnContactBegan(Engine::Collider& other) override;

protected:
    void OnUpdate() override;
    void OnDisabled() override { isRun = false; }

private:
    void BounceFromCollision(Engine::Vector2 place);

    float bounceForce = 3; // towards the middle of the screen
    int maxBounceCount = 15; // at the edge; then it is gone
    float speed = 0;
    Engine::Vector2 direction; // longer than 1 after a bounce
    bool isRun = false, isBounceMode = false;
    int bounceCount = 0;
    double nextBounce = 0;
};

}
