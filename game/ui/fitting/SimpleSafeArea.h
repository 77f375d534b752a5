#pragma once

#include "engine/scene/Node.h"
#include "game/Prelude.h"

/// Keeps its node clear of a notch above or a band below, by moving it or by changing its height.
class SimpleSafeArea : public Component
{
public:
    NAMED_MEMBER_ENUM(Pivot, UpNotch, DownNotch)
    NAMED_MEMBER_ENUM(Type, Move, Expand, Shrink)
    NAMED_MEMBER_ENUM(TargetValue, Size, Offset) // its height, or just one edge

    DESCRIBE(SimpleSafeArea, Component, sensitivity, move, type, targetValue)

public:
    static bool IsTesting();
    static const std::vector<SimpleSafeArea*>& AllSafeAreas() { return all; }

    // The bands are in pixels and measured once. Only test builds can set these; then all are fitted anew.
    static float GlobalSensitivity() { return globalSensitivity; }
    static float SizeDifferenceUp();
    static float SizeDifferenceDown();
    static void SetGlobalSensitivity(float value) { SetForTest(globalSensitivity, value); }
    static void SetSizeDifferenceUp(float value) { SetForTest(sizeDifferenceUp, value); }
    static void SetSizeDifferenceDown(float value) { SetForTest(sizeDifferenceDown, value); }

    static void ApplyForceAll();
    void ApplyForce(); // from where its template had it
    void Apply(); // from where it is: each call adds to the last

protected:
    void OnCreated() override;
    void OnDestroyed() override { std::erase(all, this); }

private:
    static void SetForTest(auto& setting, float value)
    {
        if (!IsTesting()) return;
        setting = value;
        ApplyForceAll();
    }
    void MoveUI(Node& rect, float value) const;
    void ExpandUI(Node& rect, float value) const;
    void ShrinkUI(Node& rect, float value) const;

    float sensitivity = 1;
    Pivot move = Pivot::UpNotch;
    Type type = Type::Move;
    TargetValue targetValue = TargetValue::Size;
    Vector3 originPos; // anchored
    Vector2 originSizeDelta;

    [[clang::no_destroy]] static inline std::vector<SimpleSafeArea*> all;
    static inline float globalSensitivity = 0.8f;
    static inline std::optional<float> sizeDifferenceUp, sizeDifferenceDown;
};
