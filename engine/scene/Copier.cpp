/*
 * Copies a tree of nodes in two passes. The first builds new nodes and components and marks in
 * each original where its copy is; the second copies the described fields and leads references to
 * marked originals into the copy. The passes are apart because a field may refer to a node that
 * comes later in the tree. Then the marks are wiped and the copy goes under its parent, which is
 * when its components can come into play.
 */
#include "engine/scene/Copier.h"

namespace Engine
{

Ref<Node> Copier::Copy(const Node& source, Ptr<Node> parent)
{
    Copier copier;
    Ref<Node> copy = copier.CopyNode(source);
    for (const Made& component : copier.made)
        for (const Description* at = component.description; at; at = at->base)
        {
            void* const record = at->as(*component.to);
            const void* const original = at->as(const_cast<Component&>(*component.from));
            for (const Field& field : at->fields)
            {
                const ValueType& type = field.type();
                if (!type.copy) continue;
                type.copy(field.In(record), field.In(original));
                // The field now holds the same references as the original, so those within the
                // tree still have to be led over.
                copier.Lead(type, field.In(record));
            }
        }
    // Must come before SetParent: OnCreated and OnEnabled run in there and may copy again, and a
    // mark left behind would lead that copy's references into this one.
    Forget(source);
    copy->SetParent(parent, false);
    return copy;
}

Ref<Node> Copier::CopyNode(const Node& source)
{
    Ref<Node> copy = New<Node>(source.name);
    Node& node = *copy.Get();
    node.layer = source.layer;
    node.isActiveSelf = source.isActiveSelf;
    node.anchoredPosition = source.anchoredPosition;
    node.scale = source.scale;
    node.rotation = source.rotation;
    node.sizeDelta = source.sizeDelta;
    node.pivot = source.pivot;
    node.anchorMin = source.anchorMin;
    node.anchorMax = source.anchorMax;
    const_cast<Node&>(source).copy = &node;

    node.components.reserve(source.components.size());
    for (const Ref<Component>& original : source.components)
    {
        const Description* description = Description::Of(*original.Get());
        if (!description || !description->make) throw std::logic_error(fmt::format("a component of {} cannot be copied", source.name));
        const Ref<Object> object = description->make();
        auto* component = static_cast<Component*>(object.Get());
        component->node = &node;
        node.components.emplace_back(component);
        original.Get()->copy = component;
        made.push_back({original.Get(), component, description});
    }
    node.children.reserve(source.children.size());
    for (const Ref<Node>& child : source.children)
    {
        node.children.push_back(CopyNode(*child.Get()));
        // Linked directly instead of through SetParent, so that no callback runs before the fields
        // are filled.
        node.children.back().Get()->parent = &node;
    }
    return copy;
}

void Copier::Lead(const ValueType& type, void* value)
{
    if (type.refer)
    {
        const auto* target = dynamic_cast<SceneObject*>(type.target(value));
        // Something outside the copied tree has no mark, so the reference stays on the shared
        // object.
        if (target && target->copy) type.refer(value, target->copy);
    }
    else if (type.element)
    {
        std::pair with(this, &type.element());
        // A list of plain values holds nothing to lead, so its elements need no visit.
        if (!with.second->refer && !with.second->record && !with.second->element) return;
        type.forEach(value, [](void* element, void* with)
        {
            const auto& [copier, elementType] = *static_cast<std::pair<Copier*, const ValueType*>*>(with);
            copier->Lead(*elementType, element);
        }, &with);
    }
    else if (type.record)
    {
        // The value is turned into its base part before the description moves on, because toBase
        // belongs to the derived one.
        for (const Description* at = &type.record(); at; value = at->toBase ? at->toBase(value) : value, at = at->base)
            for (const Field& field : at->fields) Lead(field.type(), field.In(value));
    }
}

void Copier::Forget(const Node& source)
{
    const_cast<Node&>(source).copy = nullptr;
    for (const Ref<Component>& component : source.components) component.Get()->copy = nullptr;
    for (const Ref<Node>& child : source.children) Forget(*child.Get());
}

}
