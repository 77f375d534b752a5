#pragma once

#include "engine/text/Text.h"

namespace Q7NModule::Utility
{

/// Bends a line of text into an arch.
class ArchText : public Engine::Component
{
    DESCRIBE(ArchText, Component, refreshOnUpdate, maxAngle, textComponent)

public:
    float maxAngle = 20; // by which the first letter is turned, and the last one the other way
    Engine::Weak<Engine::Text> textComponent; // by default the one on its node

    void ArrangeText(); // after a change of the angle; texts that change are bent by themselves, or they would lie straight in their arch

    static Engine::Vector2 RotatePoint(Engine::Vector2 point, Engine::Vector2 center, float angle);
    static Engine::Vector2 GetRotatedPosition(Engine::Vector2 center, Engine::Vector2 edge, float angle); // about which a letter turns

protected:
    void OnStarted() override { ArrangeText(); }
    void OnUpdate() override
    {
        if (refreshOnUpdate) ArrangeText();
    }
    virtual void Turn(Engine::TextCharacter& character, size_t index, Engine::Vector2 pivot, float angle) const;

private:
    void Bend(std::vector<Engine::TextCharacter>& characters) const;

    bool refreshOnUpdate = false; // for an angle that is animated
};

/// Makes a row of one text for each letter, so that each can move for itself.
class TextSplitter : public Engine::Component
{
    DESCRIBE(TextSplitter, Component, originalText, Split)

public:
    Engine::Weak<Engine::Text> originalText;
    void Split();
};

/// Lets the letters of a text hop one after another, again and again.
class WaveText : public Engine::Component
{
    DESCRIBE(WaveText, Component, targetText, startIndex, endIndex, bounceHeight, bounceSpeed, startDelay, bounceInterval, charInterval)

protected:
    void OnEnabled() override;
    void OnUpdate() override;
    void OnDisabled() override;

private:
    Engine::Task<> BounceAnimation();

    Engine::Weak<Engine::Text> targetText;
    int startIndex = 0, endIndex = std::numeric_limits<int>::max(); // of the letters that hop
    float bounceHeight = 10, bounceSpeed = 10; // a hop lasts pi / bounceSpeed seconds
    float startDelay = 0.2f, bounceInterval = 1, charInterval = 0.05f; // before the first wave, between waves, before each letter

    struct Hop
    {
        size_t character;
        std::vector<float> phases = {}; // a slow hop meets that of the next wave
        float height = 0;
        float foot = std::numeric_limits<float>::quiet_NaN(); // where it was left: elsewhere after a new layout
    };
    void Lift(Hop& hop, float height) const;
    std::vector<Hop> hops;
};

}
