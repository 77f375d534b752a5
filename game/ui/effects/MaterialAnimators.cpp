/*
 * Runs coroutines that write offsets, tint, rotation or tiling into the node's own material frame
 * by frame. Movement is scaled by Frame.Delta, so its pace doesn't hang on the frame rate, and
 * each wait takes the token from WhileEnabled. UVStreamMain runs two of them side by side.
 */
#include "game/ui/effects/MaterialAnimators.h"

#include "engine/core/Clock.h"

REGISTER(TrophyShineHandelr)
REGISTER(UVStreamController02)
REGISTER(UVStreamMain)

void TrophyShineHandelr::OnStarted()
{
    rend = GetNode().Get<Image>();
    Shine().Start();
}

Task<> TrophyShineHandelr::Shine()
{
    const Cancellation::Token token = WhileEnabled();
    while (true)
    {
        // While the tint rises from 0 to 1, the offset falls twice as fast, from 1 to -1; at speed
        // 0.5 a pass takes two seconds.
        for (float xOffset = 1; tintColor >= 0 && tintColor <= 1;)
        {
            rend->OwnMaterial().Set("_TintAlpha", tintColor);
            rend->OwnMaterial().SetOffset("_MainTex2", {xOffset, 0});
            xOffset -= Frame.Delta * speed * 2;
            tintColor += Frame.Delta * speed;
            co_await Frame.Next(token);
        }
        // The pass ends with the tint outside its range, and without this the next would end
        // before its first frame.
        tintColor = 0;
        co_await Frame.Delay(delayTime, token);
    }
}

Task<> UVStreamController02::Sweep()
{
    struct Way
    {
        // A way without speed is finished from the start, so it can't hold up the end of the
        // sweep.
        float value, speed, end;
        bool isFinished = speed == 0;
    };
    // The direction comes from start and end alone: from 1 to 0, a speed of 2 or -2 both give -2.
    const auto way = [](float start, float end, float speed) { return Way{start, start > end ? -std::abs(speed) : std::abs(speed), end}; };

    const Cancellation::Token token = WhileEnabled();
    while (true)
    {
        Way x = way(xoffsetStart, xoffsetEnd, xSpeedDefault), y = way(yoffsetStart, yoffsetEnd, ySpeedDefault);
        Way rotation{RotationSpeed == 0 ? 0 : -Pi, RotationSpeed, Pi};
        while (!x.isFinished || !y.isFinished || !rotation.isFinished)
        {
            // Multiplying both sides by the speed lets one test serve both directions: at speed -2
            // and end 0, a value of -0.1 gives 0.2 > 0, which is past the end.
            for (Way* one : {&x, &y}) one->isFinished |= one->value * one->speed > one->end * one->speed;
            rotation.isFinished |= std::abs(rotation.value) > Pi;
            Material& material = image->OwnMaterial();
            material.SetOffset(TextureName, {x.value, y.value});
            material.Set("_UVRotation", rotation.value);
            material.Set("_RefStrength", refStrength);
            for (Way* one : {&x, &y, &rotation})
                if (!one->isFinished) one->value += Frame.Delta * one->speed;
            co_await Frame.Next(token);
        }
        co_await Frame.Delay(delayTime, token);
    }
}

Material& UVStreamMain::OwnMaterial()
{
    if (!rend) rend = GetNode().Get<Renderer>();
    return rend->OwnMaterial();
}

void UVStreamMain::OnEnabled()
{
    Scroll().Start();
    FollowScale().Start();
}

Task<> UVStreamMain::Scroll()
{
    const Cancellation::Token token = WhileEnabled();
    while (true)
    {
        while (XSpeed >= 0 ? XOffset < 1 : XOffset > -1)
        {
            OwnMaterial().SetOffset(TextureName, {XOffset, YOffset});
            XOffset += Frame.Delta * XSpeed;
            YOffset += Frame.Delta * YSpeed;
            co_await Frame.Next(token);
        }
        for (float* offset : {&XOffset, &YOffset})
        {
            // Taking off a whole round instead of starting from 0 keeps the overshoot, so 1.02
            // goes on from 0.02.
            if (*offset > 1) *offset -= 1;
            if (*offset < -1) *offset += 1;
        }
        co_await Frame.Delay(interval, token);
    }
}

Task<> UVStreamMain::FollowScale()
{
    const Cancellation::Token token = WhileEnabled();
    while (mapTillingToScale)
    {
        OwnMaterial().SetTiling(TextureName, scaleParent->Scale());
        co_await Frame.Next(token);
    }
}
