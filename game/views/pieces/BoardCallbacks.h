#pragma once

#include "engine/core/Describe.h"
#include "engine/scene/Component.h"
#include "game/Prelude.h"
#include "match3/view/PlayGameView.h"

namespace Custom
{

/// A view that is hidden at first, and grows when the tornado has passed over it.
class ITornadoTarget
{
public:
    virtual Task<> OnPassTornado(int delayMillisecond) = 0;

protected:
    ~ITornadoTarget() = default;
};

/// On the tornado that uncovers captured pieces, column by column. Its animation calls what happens.
class CustomTornadoCallback : public Component
{
    DESCRIBE(CustomTornadoCallback, Component, OnAppear, OnPassThroughCenter, OnAnimateEnd)

public:
    void Initialize(View::PlayGameView& view);
    bool IsAnimateEnd() const { return isAnimateEnd; }

private:
    static constexpr int TornadoSpeed = 100; // milliseconds a column

    void OnAppear();
    void OnPassThroughCenter();
    void OnAnimateEnd() { isAnimateEnd = true; }
    void Uncover(std::string_view place, int firstColumn, int lastColumn);

    Weak<View::PlayGameView> view;
    int centerX = 0;
    bool isAnimateEnd = false;
};

/// On effects that hit the board hard: their animations shake it.
class BoardShakeHandler : public Component
{
    DESCRIBE(BoardShakeHandler, Component, ShakeBoard, ShakeBoardAndUI)

private:
    void ShakeBoard();
    void ShakeBoardAndUI();
};

}
