#pragma once

#include "engine/core/Vector.h"
#include "engine/input/Input.h"
#include "engine/scene/Node.h"

#include <map>

namespace Gildrake::View
{

/// A finished gesture: one object was tapped, or dragged onto a second one.
struct TouchData
{
    std::string TouchId;
    std::vector<Engine::Weak<Engine::Node>> SelectedObjects;
};

/// Turns touches into selections of the objects whose colliders lie under them. A gesture is reported until its listener removes it.
/// One that the system cancels is forgotten, or the next touch would go on with it.
class InputHandler
{
public:
    virtual ~InputHandler() = default;

    /// Once a frame.
    virtual std::optional<TouchData> Update() = 0;

    void RemoveTouchInfo(const std::string& touchId) { touchInfos.erase(touchId); }
    void SaveLastTouchId(std::string touchId) { savedTouchId = std::move(touchId); } // the next touch counts as this one
    void RemoveSelectObject(const std::string& touchId, int i);

    /// Whether a popup of the level editor lies over the board; the editor installs itself here.
    static inline std::function<bool()> IsCovered = [] { return false; };

protected:
    static Engine::Ptr<Engine::Node> Raycast(Engine::Vector2 screenPosition);
    void AddObject(const std::string& touchId, Engine::Node& go);
    void RemoveObject(const std::string& touchId, const Engine::Node& go);
    bool HasObject(const std::string& touchId, const Engine::Node& go) const;
    int GetSelectedObjectCount(const std::string& touchId) const;

    void Toggle(const std::string& touchId, Engine::Vector2 screenPosition);
    /// The second object, once one is selected.
    std::optional<TouchData> Drag(const std::string& touchId, Engine::Vector2 screenPosition);
    std::optional<TouchData> Report(const std::string& touchId, int count) const; // if it has this many
    std::string TakeTouchId(std::string otherwise);

private:
    std::map<std::string, std::vector<Engine::Weak<Engine::Node>>, std::less<>> touchInfos;
    std::string savedTouchId;
};

/// The mouse's left button, or the first finger.
class EditorTouch : public InputHandler
{
public:
    static constexpr const char* TOUCH_ID = "editor_touch_1";
    std::optional<TouchData> Update() override;
};

/// The first finger.
class SingleTouch : public InputHandler
{
public:
    std::optional<TouchData> Update() override;
};

/// Every finger by itself.
class MultiTouch : public InputHandler
{
public:
    std::optional<TouchData> Update() override;
};

}
