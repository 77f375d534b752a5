#include "foundation/utility/SubjectManager.h"

namespace Q7NModule::Vessimer
{

void SubjectManager::SubscribeSubjects(Engine::Object& listener)
{
    for (size_t type = 0; type < Types().size(); ++type)
        if (void* event = Types()[type](listener)) Add(int(type), listener, event);
}

void SubjectManager::UnsubscribeSubjects(Engine::Object& listener)
{
    for (const auto& subject : subjects)
        if (const void* event = Types()[size_t(subject->type)](listener)) Remove(subject->type, event);
}

void SubjectManager::SubscribeCounterparts(const SubjectManager& other,
                                           const std::function<Engine::Object*(const Engine::Object&)>& counterpartOf)
{
    for (const auto& subject : other.subjects)
        for (const Listener& listener : subject->listeners)
            if (Engine::Object* own = listener.object ? counterpartOf(*listener.object.Get()) : nullptr)
                Add(subject->type, *own, Types()[size_t(subject->type)](*own));
}

SubjectManager::Subject* SubjectManager::Find(int type) const
{
    const auto subject = std::ranges::find_if(subjects, [&](const auto& subject) { return subject->type == type; });
    return subject == subjects.end() ? nullptr : subject->Get();
}

void SubjectManager::Add(int type, Engine::Object& listener, void* event)
{
    Subject* subject = Find(type);
    if (!subject) subject = subjects.emplace_back(Engine::New<Subject>(type)).Get();
    auto& listeners = subject->listeners;
    for (size_t i = 0; i < listeners.size(); ++i)
    {
        if (!listeners[i].event) continue;
        if (!listeners[i].object)
        {
            listeners[i] = {};
            subject->free.push_back(i);
        }
        else if (listeners[i].event == event) return;
    }
    if (subject->free.empty() || subject->walks > 0)
    {
        listeners.push_back({&listener, event});
        return;
    }
    listeners[subject->free.back()] = {&listener, event};
    subject->free.pop_back();
}

void SubjectManager::Remove(int type, const void* event)
{
    Subject* subject = Find(type);
    if (!subject) return;
    const auto listener = std::ranges::find(subject->listeners, event, &Listener::event);
    if (listener == subject->listeners.end()) return;
    *listener = {};
    subject->free.push_back(size_t(listener - subject->listeners.begin()));
}

SubjectManager::Walk::Walk(const SubjectManager& manager, int type) : subject(manager.Find(type))
{
    if (!subject.Get()) return;
    ++subject->walks;
    end = subject->listeners.size();
}

void* SubjectManager::Walk::Next()
{
    for (; place < end; ++place)
        if (const Listener& listener = subject->listeners[place]; listener.object)
        {
            current = Engine::Ref<Engine::Object>(listener.object.Get());
            return subject->listeners[place++].event;
        }
    return nullptr;
}

}
