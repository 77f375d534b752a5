#pragma once

#include "engine/drawing/Canvas.h"
#include "engine/drawing/Image.h"
#include "engine/input/Pointers.h"
#include "engine/text/Text.h"
#include "match3/view/ITileDebugView.h"

namespace Gildrake::View
{

/// Arrows where pieces fall, the tile's number or place, borders for the cursor and a selection, and the mark of a tutorial's curtain.
class TileDebugView : public Engine::Component, public ITileDebugView, public Engine::IPointerClick, public Engine::IPointerHover
{
    DESCRIBE(TileDebugView, Component, canvas, dropDirectionArrowUp, dropDirectionArrowRight, dropDirectionArrowDown,
             dropDirectionArrowLeft, coordinateText, tutorialCurtainRoot, tutorialCurtain, dottedBorder, dottedBorder2)

public:
    bool IsBorderActive() const override { return dottedBorder->GetNode().IsActiveSelf(); }
    void SetBorderActive(bool value) override { dottedBorder->GetNode().SetActive(value); }
    bool IsSecondBorderActive() const override { return dottedBorder2->GetNode().IsActiveSelf(); }
    void SetSecondBorderActive(bool value) override { dottedBorder2->GetNode().SetActive(value); }
    Engine::Color BorderColor() const override { return dottedBorder->GetColor(); }
    void SetBorderColor(Engine::Color value) override { dottedBorder->SetColor(value); }
    bool IsBorderTingle() const override { return isTingling; }
    void SetBorderTingle(bool value) override;
    void Initialize(Tile& tile, IColliderController& colliderController, DrawMode mode) override;
    bool IsActiveCoordinateText() const override { return coordinateText->GetNode().IsActiveSelf(); }
    void ActivateDropDirectionArrows(std::span<const Direction> directions, bool isOn) override;
    void ActivateCoordinateText(bool isOn) override; // each time it is shown, with the other of its two texts
    void ResetBorder() override;
    std::string GetCoordinateText() const override { return coordinateText->GetText(); }
    void CustomizeCoordinateText(const std::string& text) override;
    Engine::Node& GetSceneObject() const override { return GetNode(); }

    void SetCanvasLayer(Engine::SortingLayer layer, int order);

    // The curtain is painted with the pointer: a click flips a tile, a drag with the right button draws, with the left one wipes.
    virtual bool IsEnabledTutorialCurtain() const { return tutorialCurtainRoot->IsTouchable(); }
    virtual void EnableTutorialCurtain(bool isOn); // the tile itself cannot be touched meanwhile
    virtual bool IsOnTutorialCurtain() const { return tutorialCurtain->IsActiveSelf(); }
    virtual void ActivateTutorialCurtain(bool isOn) { tutorialCurtain->SetActive(isOn); }
    void OnClickTutorialCurtain() { ActivateTutorialCurtain(!IsOnTutorialCurtain()); }
    void OnEnterTutorialCurtain();
    void OnPointerClick(Engine::PointerEvent&) override { OnClickTutorialCurtain(); }
    void OnPointerEnter() override { OnEnterTutorialCurtain(); }
    void OnPointerExit() override {}

private:
    void ToggleDebugText();
    Task<> Tingle(Engine::Cancellation::Token token);

    Weak<Engine::Canvas> canvas;
    Weak<Engine::Image> dropDirectionArrowUp, dropDirectionArrowRight, dropDirectionArrowDown, dropDirectionArrowLeft;
    Weak<Engine::Text> coordinateText;
    Weak<Engine::Image> tutorialCurtainRoot;
    Weak<Engine::Node> tutorialCurtain;
    Weak<Engine::Image> dottedBorder, dottedBorder2;

    int x = 0, y = 0, tileIndex = 0;
    Weak<IColliderController> colliderController;
    bool toggleText = false, isTingling = false;
    Engine::Cancellation tingle;
};

}
