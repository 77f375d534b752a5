#pragma once

#include "engine/input/Input.h"
#include "engine/input/Keyboard.h"
#include "engine/interface/ScrollView.h"
#include "engine/text/Text.h"
#include "game/Prelude.h"
#include "match3/model/IGameController.h"

namespace Custom
{

/// Scrolls only while a key is held, so that a drag without it can paint.
class ActiveKeyScrollRect final : public ScrollView
{
    DESCRIBE(ActiveKeyScrollRect, ScrollView, activeKey)

public:
    bool IsActive() const { return Input::IsDown(activeKey) && !Keyboard::IsTyping(); }

    void OnDrag(PointerEvent& event) override
    {
        if (IsActive()) ScrollView::OnDrag(event);
    }
    void OnWheel(float steps) override
    {
        if (IsActive()) ScrollView::OnWheel(steps);
    }

private:
    Key activeKey = Key::LeftShift;
};

/// One of the level's cameras, as a numbered frame over the board.
class CameraView final : public Component
{
    DESCRIBE(CameraView, Component, indexText)

public:
    void Initialize(int index) { indexText->SetText(std::to_string(index + 1)); }
    void SetRect(const Rect& rect)
    {
        GetNode().SetSize(rect.Size());
        GetNode().SetLocalPosition(rect.Center());
    }

private:
    Weak<Text> indexText;
};

/// The whole board in small, with a frame around the part that is seen.
class MiniMapCanvas final : public Renderer
{
    DESCRIBE(MiniMapCanvas, Renderer, miniMapArea)

public:
    void SetBoard(Ptr<IGameController> value) { board = value; }
    void SetMiniMapArea(Vector2 areaSize, Vector2 localPosition)
    {
        miniMapArea->SetSize(areaSize);
        miniMapArea->SetLocalPosition(localPosition);
    }
    float CellSize() const; // as large as it can be in the node

    void Draw(Painter& painter) override;

private:
    Weak<Node> miniMapArea;
    Weak<IGameController> board;
};

}
