#pragma once

#include "engine/core/Event.h"
#include "engine/scene/Node.h"

/// Copies of one node for whoever makes them by code. An inactive copy is free.
class ObjectRecycler
{
public:
    ObjectRecycler() = default;
    ObjectRecycler(Engine::Ptr<Engine::Node> go, int count) { Init(go, count, nullptr); }

    Engine::Weak<Engine::Node> objectToRecycle, parent;
    int totalObjectsAtStart = 0; // for an Init that names none

    void Init() { Init(parent); }
    void Init(Engine::Ptr<Engine::Node> under) { Init(objectToRecycle, totalObjectsAtStart, under); }
    /// Copies that were made before are forgotten, not destroyed.
    void Init(Engine::Ptr<Engine::Node> go, int count, Engine::Ptr<Engine::Node> under)
    {
        objectList.clear();
        objectToRecycle = go;
        parent = under;
        for (int i = 0; i < count; ++i) Make().SetActive(false);
    }

    Engine::Node& nextFree()
    {
        const auto free = std::ranges::find_if(objectList, IsFree);
        Engine::Node& next = free == objectList.end() ? Make() : **free;
        next.SetActive(true);
        Announce();
        return next;
    }
    void freeObject(Engine::Node& objectToFree)
    {
        objectToFree.SetActive(false);
        Announce();
    }
    void freeAll()
    {
        for (const Engine::Weak<Engine::Node>& object : objectList)
            if (object) object->SetActive(false);
    }

    Engine::Event<int, int> onObjectRecyclerChanged; // how many are free, how many there are

private:
    static bool IsFree(const Engine::Weak<Engine::Node>& object) { return object && !object->IsActiveSelf(); }
    Engine::Node& Make()
    {
        const Engine::Ref<Engine::Node> copy = objectToRecycle->Copy();
        if (parent) copy->SetParent(parent);
        objectList.emplace_back(copy);
        return *copy;
    }
    void Announce() { onObjectRecyclerChanged(int(std::ranges::count_if(objectList, IsFree)), int(objectList.size())); }

    std::vector<Engine::Weak<Engine::Node>> objectList;
};
