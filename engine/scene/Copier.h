#pragma once

#include "engine/core/Describe.h"
#include "engine/scene/Node.h"

namespace Engine
{

/// Copies a tree of nodes: new components with the described fields, references among the copied led into the copy.
class Copier
{
public:
    static Ref<Node> Copy(const Node& source, Ptr<Node> parent);

private:
    struct Made
    {
        const Component* from;
        Component* to;
        const Description* description;
    };

    Ref<Node> CopyNode(const Node& source);
    void Lead(const ValueType& type, void* value);
    static void Forget(const Node& source);

    std::vector<Made> made;
};

}
