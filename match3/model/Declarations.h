/*
 * Gives the model its shared vocabulary: forward declarations, a chosen set of Engine names inside
 * Gildrake, and a formatter that lets fmt print objects through their ToString.
 */
#pragma once

#include "engine/core/Object.h"
#include "engine/core/Task.h"

namespace Q7NModule::Vessimer
{
class SubjectManager;
}

namespace Gildrake
{

using Engine::New;
using Engine::Object;
using Engine::Ptr;
using Engine::Ref;
using Engine::Task;
using Engine::Weak;
using Q7NModule::Vessimer::SubjectManager;

class Ability;
class Board;
class Entity;
class GlobalSetting;
class IEditGameController;
class IGameController;
class IGameInitializer;
class IPlayGameController;
class IPlayGameView;
class Mission;
class Tile;
struct Parameter;

}

/// Objects that have a text form are written with it.
template <std::derived_from<Engine::Object> T> requires requires(const T& object) {
    { object.ToString() } -> std::convertible_to<std::string>;
} struct fmt::formatter<T> : fmt::formatter<std::string_view>
{
    template <class Context> auto format(const T& object, Context& context) const
    {
        // Handing the text to the inherited string formatter makes width and alignment work, as in
        // {:>20}. The temporary string lives until the call returns.
        return fmt::formatter<std::string_view>::format(object.ToString(), context);
    }
};
