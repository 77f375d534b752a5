#pragma once

#include "engine/scene/Node.h"

namespace Q7NModule::Utility
{

/// Nodes in play by name, for code that has no reference to them.
class WhiteBoard
{
public:
    static WhiteBoard& Instance()
    {
        static WhiteBoard instance;
        return instance;
    }

    void Write(const std::string& key, Engine::Node& node) { boards[key] = &node; }
    void Erase(const std::string& key) { boards.erase(key); }

    /// Empty when there is none, or no longer.
    Engine::Ptr<Engine::Node> Read(const std::string& key) const
    {
        const auto found = boards.find(key);
        return found == boards.end() ? nullptr : Engine::Ptr<Engine::Node>(found->second);
    }
    template <class T> Engine::Ptr<T> Read(const std::string& key) const
    {
        const Engine::Ptr<Engine::Node> node = Read(key);
        return node ? node->Get<T>() : nullptr;
    }

private:
    std::map<std::string, Engine::Weak<Engine::Node>> boards;
};

/// A component of which one is in play at a time, found through its class:
///     class Curtain : public WhiteBoardComponent<Curtain>
template <class T> class WhiteBoardComponent : public Engine::Component
{
public:
    static std::string Name() { return T::DescribedName; }
    static Engine::Ptr<T> Instance() { return WhiteBoard::Instance().Read<T>(Name()); }

protected:
    void OnCreated() override { WhiteBoard::Instance().Write(Name(), GetNode()); }
    void OnDestroyed() override { WhiteBoard::Instance().Erase(Name()); }
};

}
