#pragma once

#include "engine/core/Describe.h"
#include "ui_framework/ScreenHandler.h"

namespace Q7NModule::Fennix
{

/// One button of the panel's Cheat tab: an operation without arguments that its class marks.
///     REGISTER(LevelPage, {"Cheat", "Add10000Coins", "Add 10000 Coins"})
struct CheatInfo
{
    Engine::Weak<Engine::Object> caller;
    const Engine::Operation* method;
    std::string_view buttonName;

    void Invoke() const;
};

/// Knows whose buttons the panel shows. Pages and popups that are in play enter by themselves.
class CheatManager
{
public:
    static void AddCheatButtons(Engine::Object& caller);
    static void RemoveCheatButtons(const Engine::Object& caller);
    static std::vector<CheatInfo> GetCheatInfos();

private:
    [[clang::no_destroy]] static inline std::vector<Engine::Weak<Engine::Object>> callers;
};

}
