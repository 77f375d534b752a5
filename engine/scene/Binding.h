#pragma once

#include "engine/core/Task.h"

#include <span>
#include <string>

namespace Engine
{

class Component;
class Node;

/// What a button, a toggle or an animation event calls: a described operation of the nearest component above that has one of this
/// name. Templates write it as click="OnClickClose" or click="OnClickTab(2)".
class Binding
{
public:
    Binding() = default;
    explicit Binding(std::string call) : call(std::move(call)) {}

    bool IsEmpty() const { return call.empty(); }
    const std::string& Call() const { return call; }

    /// The component that would be called from this node, or null.
    Component* FindListener(const Node& from) const;

    /// What the caller knows beyond the written arguments (a toggle's new value) is handed on when the operation takes more.
    /// A failure is logged.
    void Invoke(Node& from, std::span<const std::string> more = {}) const;

private:
    std::string call;
};

bool FromText(Binding& binding, std::string_view text);

/// Says what is wrong with it on this component, or nothing.
std::string CheckValue(const Binding& binding, const Object& owner);
std::string CheckValue(const std::vector<Binding>& bindings, const Object& owner);

}
