/*
 * Declares what a tile offers for touch and for the level editor's overlay: a collider that can be
 * added and switched, borders, coordinate text and arrows for drop directions. The overlay
 * receives its tile, the tile's collider switch and the draw mode together in Initialize, so it
 * reaches touch through the separate interface.
 */
#pragma once

#include "engine/core/Vector.h"
#include "match3/model/Direction.h"
#include "match3/model/EntityEnums.h"

namespace Gildrake::View
{

/// Lets a tile be touched or not.
class IColliderController
{
public:
    virtual void AddColliderIfNull(Engine::Vector2 size) = 0;
    virtual void EnableCollider(bool enable) = 0;

protected:
    // Protected and not virtual, so an implementation can't be deleted through this interface:
    // whoever holds a pointer of this type doesn't own the object.
    ~IColliderController() = default;
};

/// What the level editor shows over a tile.
class ITileDebugView
{
public:
    virtual bool IsBorderActive() const = 0;
    virtual void SetBorderActive(bool value) = 0;
    virtual bool IsSecondBorderActive() const = 0;
    virtual void SetSecondBorderActive(bool value) = 0;
    virtual Engine::Color BorderColor() const = 0;
    virtual void SetBorderColor(Engine::Color value) = 0;
    virtual bool IsBorderTingle() const = 0;
    virtual void SetBorderTingle(bool value) = 0;
    virtual void Initialize(Tile& tile, IColliderController& colliderController, DrawMode mode) = 0;
    virtual bool IsActiveCoordinateText() const = 0;
    virtual void ActivateDropDirectionArrows(std::span<const Direction> directions, bool isOn) = 0;
    virtual void ActivateCoordinateText(bool isOn) = 0;
    virtual void ResetBorder() = 0;
    virtual std::string GetCoordinateText() const = 0;
    virtual void CustomizeCoordinateText(const std::string& text) = 0;
    virtual Engine::Node& GetSceneObject() const = 0;

protected:
    ~ITileDebugView() = default;
};

}
