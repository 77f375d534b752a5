/*
 * Keeps showers of particles and the bands behind moving nodes, and hands both to the Painter as
 * quads. Emit fills `flying` up to `most`; OnUpdate emits, moves, then removes what has outlived
 * its life, and Draw works out size and tint from the share of life that has passed. Trail does
 * the same with a row of points that OnLateUpdate leaves along the node's path.
 */
#include "engine/drawing/Particles.h"

#include "engine/drawing/Painter.h"

namespace Engine
{

REGISTER(Particles)
REGISTER(Trail)

namespace
{

/// Looks need no fair dice, only quick ones.
float Between(float least, float most)
{
    // One sequence shared by all callers. It must not start at zero, which the shifts would never
    // leave. The upper 24 bits fit a float exactly and give a share from 0 to just under 1.
    static uint32_t state = 0x9E3779B9;
    state ^= state << 13;
    state ^= state >> 17;
    state ^= state << 5;
    return Lerp(least, most, float(state >> 8) / float(1 << 24));
}
float Between(Vector2 range) { return Between(range.x, range.y); }

Vector2 Towards(float degrees) { return {std::cos(degrees * Pi / 180), std::sin(degrees * Pi / 180)}; }

}

void Particles::Play()
{
    isPlaying = true;
    time = due = 0;
    Emit(burst);
}

void Particles::Stop() { isPlaying = false; }
void Particles::Clear() { flying.clear(); }

// Particles that are not local are placed, turned and scaled into the world here, once, and no
// longer follow the node. If `most` was lowered below what is flying, count turns negative and the
// loop does not run.
void Particles::Emit(int count)
{
    if (!HasNode()) return;
    const Matrix& place = GetNode().World();
    const float turned = isLocal ? 0 : GetNode().Angle(), grown = isLocal ? 1 : place.x.Length();
    count = std::min(count, most - int(flying.size()));
    for (int i = 0; i < count; ++i)
    {
        Particle particle{};
        particle.position = {Between(-area.x, area.x) / 2, Between(-area.y, area.y) / 2};
        if (!isLocal) particle.position = place.Point(particle.position);
        particle.velocity = Towards(turned + direction + Between(-spread, spread) / 2) * Between(speed) * grown;
        particle.angle = Between(angle);
        particle.spin = Between(spin);
        particle.size = Between(size) * grown;
        // Draw divides by life, so it may not be zero.
        particle.life = std::max(Between(life), 1e-3f);
        // With three sprites the draw ends at 2.999, so the index stays within 0 to 2.
        if (!sprites.empty()) particle.sprite = sprites[size_t(Between(0, float(sprites.size()) - 0.001f))];
        flying.push_back(std::move(particle));
    }
}

void Particles::OnEnabled()
{
    if (playOnEnable) Play();
}

void Particles::OnDisabled()
{
    Stop();
    Clear();
}

void Particles::OnUpdate()
{
    const float step = Frame.Delta;
    if (isPlaying)
    {
        time += step;
        if (!isLooping && time >= duration) Stop();
        else if (isLooping && duration > 0 && time >= duration)
        {
            // Subtracted, not zeroed, so that the overshoot counts towards the next round.
            time -= duration;
            Emit(burst);
        }
        // Carries fractions over between frames: rate 10 and a step of 0.25 make 2.5, so two are
        // emitted and 0.5 waits.
        due += rate * step;
        const int whole = int(due);
        due -= float(whole);
        Emit(whole);
    }
    // Held at zero, since a long step with strong drag would otherwise turn the speed around: drag
    // 4 over 0.5 seconds gives -1.
    const float kept = std::max(0.f, 1 - drag * step);
    for (Particle& particle : flying)
    {
        particle.age += step;
        particle.velocity = (particle.velocity + gravity * step) * kept;
        particle.position += particle.velocity * step;
        particle.angle += particle.spin * step;
    }
    std::erase_if(flying, [](const Particle& particle) { return particle.age >= particle.life; });
}

void Particles::Draw(Painter& painter)
{
    if (!isLocal) painter.SetSpace({});
    for (const Particle& particle : flying)
    {
        const float share = particle.age / particle.life, half = particle.size * Lerp(1, endSize, share) / 2;
        const Vector2 own = particle.sprite ? particle.sprite->Size() : Vector2(1, 1);
        // The longer side of the sprite takes the particle's size: at size 20, a 40 by 20 sprite
        // is drawn 20 by 10.
        const float larger = std::max({own.x, own.y, 1e-3f});
        const Vector2 across = Towards(particle.angle) * (half * own.x / larger),
                      up = Towards(particle.angle + 90) * (half * own.y / larger);
        const Color tint = Lerp(Color(), endColor, share);
        // Uses the size at birth, so the scale asked for does not change as the particle grows or
        // shrinks.
        if (particle.sprite) painter.Prepare(*particle.sprite, particle.size / larger);
        const Rect part = particle.sprite ? particle.sprite->Part() : Rect();
        const Vector2 p = particle.position;
        painter.Draw(particle.sprite ? particle.sprite->From() : Surface(), {{p - across - up, {part.x, part.y}, tint},
                                                                             {p + across - up, {part.Right(), part.y}, tint},
                                                                             {p + across + up, {part.Right(), part.Top()}, tint},
                                                                             {p - across + up, {part.x, part.Top()}, tint}});
    }
}

void Trail::OnLateUpdate()
{
    for (Point& point : points) point.age += Frame.Delta;
    std::erase_if(points, [this](const Point& point) { return point.age >= life; });
    const Vector3 here = GetNode().Position();
    // At width 20, a move of more than 2.5 units adds a point and leaves the last to age;
    // otherwise the last one comes along, its age back at 0.
    if (points.empty() || Distance(points.back().position, here) > width / 8) points.push_back({here, 0});
    else points.back() = {here, 0};
}

void Trail::Draw(Painter& painter)
{
    painter.SetSpace({});
    if (sprite) painter.Prepare(*sprite, width / sprite->Size().y);
    const Rect part = sprite ? sprite->Part() : Rect();
    // The direction comes from the neighbours on both sides, or the only one at an end. It depends
    // on the point alone, so adjoining quads meet without a gap.
    const auto edge = [&](size_t i, Painter::Corner& left, Painter::Corner& right)
    {
        const Vector2 along = points[std::min(i + 1, points.size() - 1)].position - points[i > 0 ? i - 1 : 0].position;
        const float share = points[i].age / life;
        const Vector2 side = Vector2(-along.y, along.x).Normalized() * (Lerp(width, endWidth, share) / 2);
        const Vector2 at = points[i].position;
        const Color tint = Lerp(Color(), endColor, share);
        left = {at + side, {part.x + part.width * share, part.Top()}, tint};
        right = {at - side, {part.x + part.width * share, part.y}, tint};
    };
    Painter::Corner corners[4];
    for (size_t i = 1; i < points.size(); ++i)
    {
        // The newer edge is filled in reverse, so that the corners run around the quad and do not
        // cross.
        edge(i - 1, corners[0], corners[1]);
        edge(i, corners[3], corners[2]);
        painter.Draw(sprite ? sprite->From() : Surface(), corners);
    }
}

}
