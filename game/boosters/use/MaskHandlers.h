#pragma once

#include "engine/drawing/Image.h"
#include "engine/text/Text.h"
#include "game/data/BoosterType.h"
#include "game/Prelude.h"

/// Darkens the screen, which is its children's job, and lifts one booster's button over that. The static operations reach the mask that
/// was enabled last, and do nothing without one.
class MaskHandler : public Component
{
    DESCRIBE(MaskHandler, Component)

public:
    static void ToggleMask(bool active);
    static void ToggleBoosterMask(BoosterType selectedBoosterType, bool hideEverythingExceptBooster); // NONE hides it
    static void UpdateBoosterOrderInLayer(BoosterType selectedBoosterType);
    static void UpdateBoosterOrderInLayerToDefault();

    // Where the lifted button is drawn.
    static int GetCurrentBoosterSortingOrder();
    static SortingLayer GetCurrentBoosterSortingLayerName() { return SortingLayer::Front; }

protected:
    void OnEnabled() override;

    virtual std::span<const BoosterType> BoosterTypes() const = 0; // whose buttons are on its screen
    virtual int GetBoosterOrderInLayer() const = 0;
    virtual void ToggleMaskSelf(bool active);
    virtual void ToggleBoosterOrderInLayer(BoosterType boosterType, BoosterType selectedBoosterType);

    bool hideEverythingExceptBooster = false; // a tap on the mask does not end it

private:
    [[clang::no_destroy]] static inline Weak<MaskHandler> currentMaskHandler;
};

/// For the ready boosters. A lifted button stays so until all are let down.
class LevelMaskHandler : public MaskHandler
{
    DESCRIBE(LevelMaskHandler, MaskHandler)

protected:
    std::span<const BoosterType> BoosterTypes() const override;
    int GetBoosterOrderInLayer() const override { return 4990; }
    void ToggleBoosterOrderInLayer(BoosterType boosterType, BoosterType selectedBoosterType) override;
};

/// While the player aims a booster. Creators, which take none, are dimmed too; a tap beside the board lets go of it.
class PlayMaskHandler : public MaskHandler
{
    DESCRIBE(PlayMaskHandler, MaskHandler, OnClickMiddleBackground)

public:
    void OnClickMiddleBackground();
    static bool IsClickingBoard();

protected:
    std::span<const BoosterType> BoosterTypes() const override;
    int GetBoosterOrderInLayer() const override { return 10000; }
    void ToggleMaskSelf(bool active) override;

private:
    void HideEntities();
    void UnHideEntities();
    Task<> ClearSelectionNextFrame();

    std::vector<std::pair<Weak<Image>, Color>> hiddenRenderers;
};

/// Says what the chosen booster does.
class BoosterMaskHandler : public Component
{
    DESCRIBE(BoosterMaskHandler, Component, boosterImage, boosterName, description)

public:
    void Setup(BoosterType boosterType); // NONE hides it
    void Hide() { GetNode().SetActive(false); }

private:
    Weak<Image> boosterImage;
    Weak<Text> boosterName, description;
};
