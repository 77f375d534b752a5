/*
 * Fades a curtain in, holds it and fades it out; the helper borrows it from the pool, keeps
 * IsShowing true meanwhile and gives it back.
 */
#include "game/ui/animations/FadeOut.h"

#include "engine/core/Clock.h"
#include "engine/drawing/Fades.h"
#include "game/Prelude.h"
#include "ui_framework/pools/Pool.h"

REGISTER(FadeOut)

Task<> FadeOut::Show()
{
    co_await FadeTo(*curtain, 1, duration).Ended();
    // Cuts the pause to whole milliseconds: 0.2506 waits 0.25 seconds.
    co_await Frame.Delay(int(delay * 1000) / 1000.0, WhileInUse());
    co_await FadeTo(*curtain, 0, duration).Ended();
}

Task<> FadeOutHelper::Show()
{
    using Q7NModule::VQPool::Pool;
    const Ref<FadeOut> fadeOut(Pool::GetItem<FadeOut>("fadeOut").Get());
    if (!Assertion::Check(bool(fadeOut), "(Show) fadeOut is null!")) co_return;
    IsShowing = true;
    co_await fadeOut->Show();
    IsShowing = false;
    if (fadeOut) Pool::Abandon(fadeOut->GetNode());
}
