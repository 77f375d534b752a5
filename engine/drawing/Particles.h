#pragma once

#include "engine/drawing/Renderer.h"
#include "engine/drawing/Sprite.h"

namespace Engine
{

/// A shower of sprites: stars, crumbs, sparks. Sizes are in units, times in seconds, angles in degrees; a pair is the least and the most.
class Particles : public Renderer
{
    DESCRIBE(Particles, Renderer, sprites, rate, burst, duration, isLooping, playOnEnable, life, speed, direction, spread, area, size,
             endSize, endColor, angle, spin, gravity, drag, isLocal, most, Play, Stop, Clear, Emit)

public:
    void Play(); // from the start, with its burst
    void Stop(); // what flies flies on
    void Clear();
    void Emit(int count);
    bool IsPlaying() const { return isPlaying; }
    bool IsAlive() const { return isPlaying || !flying.empty(); }
    int Count() const { return int(flying.size()); }

    void SetRate(float value) { rate = value; }
    void SetBurst(int value) { burst = value; }
    void SetSize(Vector2 value) { size = value; }
    void SetSpeed(Vector2 value) { speed = value; }
    void SetLife(Vector2 value) { life = value; }
    void SetArea(Vector2 value) { area = value; }
    void SetAngle(Vector2 value) { angle = value; }
    void SetSprites(std::vector<Ref<Sprite>> value) { sprites = std::move(value); }

    void Draw(Painter& painter) override;

protected:
    void OnEnabled() override;
    void OnUpdate() override;
    void OnDisabled() override;

private:
    struct Particle
    {
        Vector2 position, velocity;
        float angle, spin, size, age, life;
        Ref<Sprite> sprite;
    };

    std::vector<Ref<Sprite>> sprites;
    float rate = 10; // a second
    int burst = 0; // at the start
    float duration = 1;
    bool isLooping = true, playOnEnable = true;
    Vector2 life{1, 1}, speed{100, 100};
    float direction = 90, spread = 360;
    Vector2 area; // where they start, around the node
    Vector2 size{20, 20};
    float endSize = 1; // a share of the first
    Color endColor{1, 1, 1, 0};
    Vector2 angle, spin;
    Vector2 gravity;
    float drag = 0; // the share of speed lost in a second
    bool isLocal = false; // moves along with its node
    int most = 500;

    std::vector<Particle> flying;
    bool isPlaying = false;
    float time = 0, due = 0;
};

/// A band that its node draws behind itself while it moves.
class Trail : public Renderer
{
    DESCRIBE(Trail, Renderer, sprite, life, width, endWidth, endColor)

public:
    void Clear() { points.clear(); }
    void Draw(Painter& painter) override;

protected:
    void OnLateUpdate() override;
    void OnDisabled() override { Clear(); }

private:
    struct Point
    {
        Vector3 position;
        float age;
    };

    Ref<Sprite> sprite; // its left edge is the head
    float life = 0.3f, width = 20, endWidth = 0;
    Color endColor{1, 1, 1, 0};
    std::vector<Point> points; // the youngest last
};

}
