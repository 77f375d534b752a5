#pragma once

#include "engine/drawing/Camera.h"
#include "engine/input/Input.h"
#include "tools/spare/Messenger.h"
#include "ui_framework/SingletonComponent.h"

namespace Toolkit
{

/// The first finger, or the mouse with its left button; null when there is none.
const Engine::Touch* PrimaryTouch();

/// Tells of the first finger, on the screen, and of the back key. It hears nothing while the game's time stands still. Controls have
/// Engine::Pointers, which know what lies on top.
class InputManager final : public SingletonComponent<InputManager>
{
    DESCRIBE(InputManager, Engine::Component)

public:
    static inline Engine::Event<Engine::Vector3> onMouseDown, onMouseUp;
    static inline Engine::Event<Engine::Vector3> onMousePress, onMouseDrag; // each frame while it is down; when it has moved
    static inline Engine::Event<> onEscape; // where there is a back key
    static inline float timeEscapeInterval = 0.6f; // seconds of game time between two of them

protected:
    void OnUpdate() override;

private:
    void UpdateMouseProcess();
    void UpdateKeyProcess();

    bool buttonDown = false;
    Engine::Vector3 mousePosition;
    double timeEscape = 0;
};

/// Calls what is registered for a gesture over the camera's view, written with the digits of the places that it passes:
///     7 8 9
///     4 5 6
///     1 2 3
class InputPatternManager final : public SingletonComponent<InputPatternManager>
{
    DESCRIBE(InputPatternManager, Engine::Component, viewCamera)

public:
    // The first for a pattern stays; only the same one can be taken away.
    static void RegisterPattern(const std::string& pattern, Engine::Ref<Callback<>> callback);
    static void UnRegisterPattern(const std::string& pattern, const Engine::Ref<Callback<>>& callback);

protected:
    void OnStarted() override;

private:
    void OnMouseDown(Engine::Vector3 position);
    void OnMouseDrag(Engine::Vector3 position);
    void OnMouseUp(Engine::Vector3 position);
    int PatternIndex(Engine::Vector3 position) const; // -1 between the places

    Engine::Weak<Engine::Camera> viewCamera; // flat; without one it is the main camera
    int patternIndex = -1; // the last place of the gesture; -1 when there is none
    std::string pattern;
    std::map<std::string, Engine::Ref<Callback<>>> map;
};

}
