#pragma once

#include "game/data/PlayerPrefsHelper.h"

namespace CustomTimeGetter
{

/// A clock in local time.
class ITimeGetter
{
public:
    virtual ~ITimeGetter() = default;
    virtual Engine::DateTime Now() const = 0;
    Engine::DateTime Today() const { return Now().Date(); }
};

/// The one that the player cannot set.
class ClientTimeGetter final : public ITimeGetter
{
public:
    Engine::DateTime Now() const override { return PlayerPrefsHelper::Now(); }
};

/// The device's own.
class LocalTimeGetter final : public ITimeGetter
{
public:
    Engine::DateTime Now() const override { return Engine::DateTime::Now(); }
};

}
