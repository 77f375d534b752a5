#pragma once

#include "engine/animation/Tween.h"
#include "engine/core/Describe.h"
#include "engine/drawing/Image.h"
#include "engine/drawing/Opacity.h"
#include "engine/text/Text.h"

namespace Q7NModule::ProgressiveUI
{

/// A display with a value that is set at once or goes there in a while.
template <class T> class IProgressiveUI
{
public:
    virtual ~IProgressiveUI() = default;
    virtual T Value() const = 0;
    virtual void SetValue(T value) = 0;

    Engine::Task<> ChangeAsync(T value, float dur, Engine::Ease easeType = Engine::EaseKind::Linear)
    {
        if (dur > 0) return Run(value, dur, std::move(easeType));
        SetValue(value);
        return Engine::Task<>::Done();
    }
    void ChangeImmediately(T value) { SetValue(value); }

private:
    Engine::Task<> Run(T value, float dur, Engine::Ease easeType)
    {
        const auto set = [this](const T& now) { SetValue(now); };
        return Engine::TweenTo<T>(dynamic_cast<Engine::Object&>(*this), [this] { return Value(); }, set, value, dur)
            .SetEase(std::move(easeType))
            .OnComplete([this, value]
        {
            SetValue(value);
        }).Ended();
    }
};

/// Whole numbers go through what lies between them.
template <> inline Engine::Task<> IProgressiveUI<int>::Run(int value, float dur, Engine::Ease easeType)
{
    const auto set = [this](const double& now) { SetValue(int(std::lround(now))); };
    return Engine::TweenTo<double>(dynamic_cast<Engine::Object&>(*this), [this] { return double(Value()); }, set, value, dur)
        .SetEase(std::move(easeType))
        .OnComplete([this, value]
    {
        SetValue(value);
    }).Ended();
}

using ProgressiveFloatUI = IProgressiveUI<float>;
using ProgressiveIntUI = IProgressiveUI<int>;
using ProgressiveVector2UI = IProgressiveUI<Engine::Vector2>;
using ProgressiveVector3UI = IProgressiveUI<Engine::Vector3>;

/// How opaque a group is.
class Fader : public Engine::Component, public ProgressiveFloatUI
{
    DESCRIBE(Fader, Component, canvasGroup)

public:
    float Value() const override { return canvasGroup->Alpha(); }
    void SetValue(float value) override { canvasGroup->SetAlpha(value); }

private:
    Engine::Weak<Engine::Opacity> canvasGroup;
};

/// How far a filled image is shown, or how much of its place any other one takes.
class ProgressBar : public Engine::Component, public ProgressiveFloatUI
{
    DESCRIBE(ProgressBar, Component, barImage)

public:
    float Value() const override { return barImage->Fill(); }
    void SetValue(float value) override;

protected:
    void OnCreated() override { SetValue(Value()); }

private:
    Engine::Weak<Engine::Image> barImage;
};

/// How large its node is.
class Stretcher : public Engine::Component, public ProgressiveVector3UI
{
    DESCRIBE(Stretcher, Component)

public:
    Engine::Vector3 Value() const override { return GetNode().Scale(); }
    void SetValue(Engine::Vector3 value) override { GetNode().SetScale(value); }
};

/// The number that a text shows.
class TextNumberCounter : public Engine::Component, public ProgressiveIntUI
{
    DESCRIBE(TextNumberCounter, Component, thousandSeparation, numberText)

public:
    int Value() const override; // 0 when the text is no number
    void SetValue(int value) override;

private:
    Engine::Text& Shown() const;
    bool thousandSeparation = false;
    mutable Engine::Weak<Engine::Text> numberText; // by default the one on its node
};

/// Fades, moves and scales from one end at 0 to the other at 1, and beyond them.
class ProgressiveUIWithFloat : public Engine::Component, public ProgressiveFloatUI
{
    DESCRIBE(ProgressiveUIWithFloat, Component, canvasGroup, localPositionFrom, localPositionTo, localScaleFrom, localScaleTo,
             anchoredPositionFrom, anchoredPositionTo, useFader, isFaderRevered, useLocalMover, useLocalScaler, useAnchoredPosition)

public:
    float Value() const override { return value; }
    void SetValue(float to) override;

    Engine::Weak<Engine::Opacity> canvasGroup;
    Engine::Vector3 localPositionFrom, localPositionTo, localScaleFrom, localScaleTo;
    Engine::Vector2 anchoredPositionFrom, anchoredPositionTo;
    bool useFader = false, isFaderRevered = false, useLocalMover = false, useLocalScaler = false, useAnchoredPosition = false;

private:
    float value = 0;
};

}
