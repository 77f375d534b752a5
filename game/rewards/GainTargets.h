#pragma once

#include "engine/scene/Node.h"
#include "game/Prelude.h"

/// Where rewards land.
class IGainAnimatable
{
public:
    virtual ~IGainAnimatable() = default;
    virtual void OnArrived() = 0;
    virtual Vector3 GetDestPos() = 0; // in the world
};

/// How every target takes a landing: a sound, an effect at that place, a vibration, and a bounce of the node.
/// A target that needs its effect reports when there is none, and stops at the sound.
void PlayLanding(Node& target, std::string_view effect, Vector3 position, bool needsEffect = true);

/// The targets of one kind that are enabled, in the order in which they were. The last is the one that the player sees.
template <class T> class ActiveTargets
{
public:
    void Add(T& target) { targets.emplace_back(&target); }
    void Remove(const T& target)
    {
        std::erase_if(targets, [&](const Weak<T>& one) { return !one || one.IfAlive() == &target; });
    }
    Ptr<T> Last() const { return targets.empty() ? nullptr : targets.back().IfAlive(); }
    void ForEach(void (T::*operation)()) const
    {
        for (const Weak<T>& target : std::vector(targets))
            if (target) Guard([&] { (target.IfAlive()->*operation)(); });
    }

private:
    std::vector<Weak<T>> targets;
};

/// Marks where boosters and tickets land on a screen. Its node has the scale 1.
class ItemDestination final : public Component, public IGainAnimatable
{
    DESCRIBE(ItemDestination, Component)

public:
    static Ptr<ItemDestination> GetLastOne() { return activeDestinations.Last(); }

    void OnArrived() override { PlayLanding(GetNode(), "PlayButtonitemGet", GetDestPos(), false); }
    Vector3 GetDestPos() override { return GetNode().Position(); }

protected:
    void OnEnabled() override { activeDestinations.Add(*this); }
    void OnDisabled() override { activeDestinations.Remove(*this); }

private:
    [[clang::no_destroy]] static inline ActiveTargets<ItemDestination> activeDestinations;
};
