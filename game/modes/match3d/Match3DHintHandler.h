#pragma once

#include "game/modes/match3d/PlayController.h"

namespace Custom::Match3D
{

/// Shows the player what to take next when he has not touched a sweet for a while. It stands beside the PlayView.
class Match3DHintHandler final : public Component
{
    DESCRIBE(Match3DHintHandler, Component)

public:
    static constexpr float ShowHintInterval = 7, SecondsShown = 2.5f;

    struct Uncovered
    {
        Sweet* sweet;
        float z; // the smaller, the nearer
    };
    /// Sweets that go together, alone or with those in the tray: first such as no goal wants, since they only take room. While there is
    /// room for three, the kind with the most whole triples; later only what the room allows. Empty when nothing helps.
    static std::vector<Sweet*> Choose(const PlayController& controller, const std::vector<Uncovered>& uncovered);

    void OnUserInput() { Init(); }
    void Init(); // begins to count anew, and takes back what is shown
    void UpdateTimer(float seconds, const PlayController& controller);

protected:
    void OnDisabled() override { Init(); }

private:
    void ShowHint(const PlayController& controller);
    Task<> ShowHintView();
    void Outline(bool isOn);

    float elapsedTime = 0;
    std::vector<Ref<Sweet>> showing;
    Cancellation showHintCancel;
    bool hasShownHint = false; // one is enough until he touches a sweet
};

}
