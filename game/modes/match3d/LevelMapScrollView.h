#pragma once

#include "engine/drawing/Image.h"
#include "engine/drawing/Particles.h"
#include "engine/interface/ScrollView.h"
#include "engine/text/Text.h"
#include "game/Prelude.h"

namespace Custom::Match3D
{

/// A level on the weekend's road: a biscuit with its number, and once it is won with a sweet on it.
class LevelButton final : public Component
{
    DESCRIBE(LevelButton, Component, levelNumber, bg, images, sweet, check, particle)

public:
    enum class LevelState { Current, Locked, Cleared };

    void Initialize(int levelIndex, LevelState state, std::string_view prize);
    void RefreshState(LevelState state); // which it has just reached

private:
    void Show(LevelState state);

    Weak<Text> levelNumber;
    Weak<Image> bg, sweet;
    std::vector<std::string> images; // the biscuit's sprites, by state
    Weak<Node> check;
    Weak<Particles> particle;
};

/// The road of an episode, from the bottom up, with a marker on the level that is to be played.
class LevelMapScrollView final : public Component
{
    DESCRIBE(LevelMapScrollView, Component, scrollRect, marker)

public:
    /// All levels count from 0 in the episode. `prizes` are the sprites of what lies on those that are won.
    void Initialize(int targetLevelIndex, const std::vector<std::string>& prizes);
    Task<> ShowWholeWay(); // from the last level back to where he stands

    Node& GetTargetButton(int targetLevelIndex) const { return ButtonOf(targetLevelIndex).GetNode(); }
    void ShowClearEffect(int targetLevelIndex);
    void RefreshButton(int targetLevelIndex); // the marker goes there; after the last level there is none, only the sound
    Task<> AnimateMoveMarker(int targetLevelIndex);

private:
    LevelButton& ButtonOf(int levelIndex) const; // the last one also for what comes after it
    float ShareOf(int levelIndex) const; // of the way that the view can move

    Weak<ScrollView> scrollRect;
    Weak<Node> marker; // among the levels
    std::vector<Weak<LevelButton>> levelButtons;
    int current = 0;
};

}
