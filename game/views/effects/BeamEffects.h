#pragma once

#include "game/ui/EffectHandler.h"

namespace Custom
{

/// An effect of beams that leave its middle. Some may be stopped on their way; all are there again when the effect is taken anew.
class BeamEffectHandler : public EffectHandler
{
    DESCRIBE(BeamEffectHandler, EffectHandler)

protected:
    using Beams = std::vector<Weak<Node>>;
    static void Start(const Beams& beams);
    static Weak<Node> At(const Beams& beams, int index); // empty beyond their number
    void OnEnabled() override;
    virtual void StartBeams() = 0;
    virtual void PlaySound();

private:
    Task<> SoundWhenSeen();
};

/// Up and down; turned by 90 degrees, to the left and to the right.
class LinePieceEffectHandler : public BeamEffectHandler
{
    DESCRIBE(LinePieceEffectHandler, BeamEffectHandler, up, down)

public:
    const Weak<Node>& GetUpOrLeftRoot() const { return up; }
    const Weak<Node>& GetDownOrRightRoot() const { return down; }

protected:
    void StartBeams() override { Start({up, down}); }

private:
    Weak<Node> up, down;
};

/// Three beams each way, counted from the lower left.
class LineBombEffectHandler : public BeamEffectHandler
{
    DESCRIBE(LineBombEffectHandler, BeamEffectHandler, left, right, up, down)

public:
    Weak<Node> GetLeftObject(int index) const { return At(left, index); }
    Weak<Node> GetRightObject(int index) const { return At(right, index); }
    Weak<Node> GetUpObject(int index) const { return At(up, index); }
    Weak<Node> GetDownObject(int index) const { return At(down, index); }

protected:
    void StartBeams() override
    {
        for (const Beams* beams : {&left, &right, &up, &down}) Start(*beams);
    }

private:
    Beams left, right, up, down;
};

/// Two each way. It is the cake that is heard.
class VolcanoCakeEffectHandler : public LineBombEffectHandler
{
    DESCRIBE(VolcanoCakeEffectHandler, LineBombEffectHandler)

protected:
    void PlaySound() override {}
};

}
