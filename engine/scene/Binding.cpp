/*
 * Ties a call written as text to a component that has an operation of that name. The search starts
 * at the node itself and climbs through its parents, and the first match wins. Invoke repeats it
 * at each call, so a binding keeps no pointer to its listener; CheckValue uses the same search to
 * report problems without calling.
 */
#include "engine/scene/Binding.h"

#include "engine/core/Describe.h"
#include "engine/core/Log.h"
#include "engine/scene/Node.h"

namespace Engine
{

bool FromText(Binding& binding, std::string_view text)
{
    // Any text is accepted; CheckValue judges it later, when there is an owner to search from.
    binding = Binding(std::string(text));
    return true;
}

Component* Binding::FindListener(const Node& from) const
{
    const std::string_view name = SplitCall(call).first;
    for (const Node* at = &from; at; at = at->Parent())
        for (const Ref<Component>& component : at->Components())
        {
            const Description* description = Description::Of(*component);
            if (description && description->FindOperation(name)) return component.Get();
        }
    return nullptr;
}

void Binding::Invoke(Node& from, std::span<const std::string> more) const
{
    Component* const listener = IsEmpty() ? nullptr : FindListener(from);
    if (!listener)
    {
        if (!IsEmpty()) Log::Warning(fmt::format("{}: nobody hears {}", from.Path(), call));
        return;
    }
    const auto [name, arguments] = SplitCall(call);
    const size_t wanted = Description::Of(*listener)->FindOperation(name)->parameters.size();
    // Written arguments come first, and the caller's fill what is left: with 2 wanted and 1
    // written, one is handed on. The inner min keeps the unsigned difference from wrapping when
    // too many are written.
    Guard([&] { CallByName(*listener, call, more.first(std::min(more.size(), wanted - std::min(wanted, arguments.size())))).Start(); });
}

/// Whether anything can be called from here. Where nothing can, the template is a frame that others use, and they bring the listener.
static bool HasOperations(const Node& from)
{
    for (const Node* at = &from; at; at = at->Parent())
        for (const Ref<Component>& component : at->Components())
            for (const Description* description = Description::Of(*component); description; description = description->base)
                if (!description->operations.empty()) return true;
    return false;
}

std::string CheckValue(const Binding& binding, const Object& owner)
{
    if (binding.IsEmpty()) return "";
    // The owner must be a Component; the cast throws for any other object.
    const Node& from = dynamic_cast<const Component&>(owner).GetNode();
    const Component* listener = binding.FindListener(from);
    if (!listener) return HasOperations(from) ? fmt::format("nobody hears {}", binding.Call()) : "";
    const auto [name, arguments] = SplitCall(binding.Call());
    const Operation& operation = *Description::Of(*listener)->FindOperation(name);
    // Too few arguments are no problem here, as the caller may supply the rest in Invoke.
    return arguments.size() > operation.parameters.size() ? fmt::format("{} takes {} arguments", name, operation.parameters.size()) : "";
}

std::string CheckValue(const std::vector<Binding>& bindings, const Object& owner)
{
    std::string problems;
    for (const Binding& binding : bindings) problems += CheckValue(binding, owner);
    return problems;
}

}
