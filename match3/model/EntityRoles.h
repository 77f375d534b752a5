#pragma once

#include "match3/model/ColorIndex.h"
#include "match3/model/Direction.h"
#include "match3/model/Parameter.h"

namespace Gildrake
{

// The small interfaces that some kinds of entities have beside Entity.

/// Looks at itself again after its tile changed.
class IValidateEntity
{
public:
    virtual void Validate(Tile& tile, IPlayGameController& controller) = 0;

protected:
    ~IValidateEntity() = default;
};

class IColor
{
public:
    virtual ColorIndex Color() const = 0;
    virtual void SetColor(ColorIndex color) = 0;

protected:
    ~IColor() = default;
};

class IGroup
{
public:
    virtual int Group() const = 0;

protected:
    ~IGroup() = default;
};

/// One cell of a path across the board: where the path comes into its tile and where it leaves.
class IPath
{
public:
    virtual Direction Input() const = 0;
    virtual Direction Output() const = 0;
    virtual PathType Type() const = 0;

protected:
    ~IPath() = default;
};

/// A cell of a conveyor belt. Its end hands on to the beginning of the belt with the same target index; 0 closes the belt on itself.
class IConveyor
{
public:
    virtual Direction Input() const = 0;
    virtual Direction Output() const = 0;
    virtual PathType Type() const = 0;
    virtual int TargetIndex() const = 0;
    virtual void SetTargetIndex(IGameController& controller, Tile& tile, int scrollAmount) = 0;
    virtual void RotateConveyorDirection(IGameController& controller, Tile& tile, int scrollAmount) = 0;

protected:
    ~IConveyor() = default;
};

/// One end of a portal. An entrance leads to every exit with the same target index.
class IPortal
{
public:
    virtual int TargetIndex() const = 0;

protected:
    ~IPortal() = default;
};

class IDurability
{
public:
    virtual int Durability() const = 0;

protected:
    ~IDurability() = default;
};

/// An entity that covers a rectangle of cells. It is one object, and stands in the stack of every tile that it covers.
class IRect
{
public:
    /// The record that holds the rectangle.
    virtual AbstractRectParameter& Area() = 0;
    const AbstractRectParameter& Area() const { return const_cast<IRect*>(this)->Area(); }

    /// The root: the lowest and leftmost cell.
    int X() const { return Area().x; }
    int Y() const { return Area().y; }
    int Width() const { return std::max(1, Area().width); }
    int Height() const { return std::max(1, Area().height); }
    bool IsOneCell() const { return Width() == 1 && Height() == 1; }

    bool IsRootTile(const Tile& tile) const;
    void SetPivot(const Tile& tile);

protected:
    ~IRect() = default;
};

/// Keeps what it did in play across an interrupted level.
class ISave
{
public:
    virtual void OnSavePlay(IPlayGameController& controller) = 0;

protected:
    ~ISave() = default;
};

class IRecover
{
public:
    virtual void OnRecoverPlay(IPlayGameController& controller) = 0;

protected:
    ~IRecover() = default;
};

/// An entity that may change in every pass after a move, and again until nothing changes any more.
class ICheckEveryAfterPlayStateEntity
{
public:
    /// True when the entity changed, and its tile and view must hear of it.
    virtual bool OnChangeToAfterPlayState(IPlayGameController& controller) = 0;

protected:
    ~ICheckEveryAfterPlayStateEntity() = default;
};

/// An entity that changes once a turn.
class IChangeEveryTurnEntity
{
public:
    virtual bool OnChangeTurn(IPlayGameController& controller) = 0;

protected:
    ~IChangeEveryTurnEntity() = default;
};

/// Hears of every entity that is destroyed on the board.
class IHearsDestruction
{
public:
    /// True to be destroyed as well.
    virtual bool OnDestroyEntity(IPlayGameController& controller, Tile& parentTile, Tile& destroyedEntityTile, Entity& destroyedEntity) = 0;

protected:
    ~IHearsDestruction() = default;
};

/// Which of the listed interfaces a kind has, as bits that are known when it is compiled. Tiles and boards count them, so that
/// nobody searches a board for what is not on it: `entity.As<IColor>()`, `tile.Has<IRect>()`, `board.Count<IValidateEntity>()`.
/// An interface for which steps search the whole board every turn belongs in the list below.
template <class... Interfaces> struct RoleList
{
    static constexpr int Count = sizeof...(Interfaces);

    template <class T> static constexpr bool Contains = (std::same_as<T, Interfaces> || ...);
    template <class T> static constexpr int IndexOf()
    {
        static_assert(Contains<T>, "not a listed role");
        int index = 0;
        (void)((std::same_as<T, Interfaces> || (++index, false)) || ...);
        return index;
    }
    template <class T> static constexpr uint32_t Bit = 1u << IndexOf<T>();
    template <class Kind> static constexpr uint32_t Of()
    {
        return ((std::derived_from<Kind, Interfaces> ? Bit<Interfaces> : 0u) | ... | 0u);
    }
};

using EntityRoles = RoleList<IValidateEntity, IColor, IRect, IGroup, IPath, IConveyor, IPortal, IDurability, ISave, IRecover,
                             ICheckEveryAfterPlayStateEntity, IChangeEveryTurnEntity, IHearsDestruction>;

}
