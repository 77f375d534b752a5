/*
 * Switches on and plays the beams whenever the effect is enabled, and leaves the sound for the
 * next frame. Derived classes say which beams there are and may change the sound.
 */
#include "game/views/effects/BeamEffects.h"

#include "game/data/SimpleSound.h"

namespace Custom
{

REGISTER(BeamEffectHandler)
REGISTER(LinePieceEffectHandler)
REGISTER(LineBombEffectHandler)
REGISTER(VolcanoCakeEffectHandler)

void BeamEffectHandler::OnEnabled()
{
    EffectHandler::OnEnabled();
    StartBeams();
    SoundWhenSeen().Start();
}

/// A copy that is only made for the pool is put away before its first frame.
Task<> BeamEffectHandler::SoundWhenSeen()
{
    co_await Frame.Next(WhileEnabled());
    PlaySound();
}

void BeamEffectHandler::PlaySound() { SimpleSound::Play("line_crash"); }

void BeamEffectHandler::Start(const Beams& beams)
{
    for (const Weak<Node>& beam : beams)
    {
        beam->SetActive(true);
        if (auto* animation = beam->Get<Animation>()) animation->Play("play");
    }
}

Weak<Node> BeamEffectHandler::At(const Beams& beams, int index)
{
    // A negative index becomes a huge size_t, and so gives the empty one too.
    return size_t(index) < beams.size() ? beams[size_t(index)] : Weak<Node>();
}

}
