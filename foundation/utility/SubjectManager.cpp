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
    for (const Subject& subject : subjects)
        if (const void* event = Types()[size_t(subject.type)](listener)) Remove(subject.type, event);
}

const SubjectManager::Subject* SubjectManager::Find(int type) const
{
    auto subject = std::ranges::find(subjects, type, &Subject::type);
    return subject == subjects.end() ? nullptr : &*subject;
}

bool SubjectManager::Hears(int type, const void* event) const
{
    return std::ranges::any_of(Find(type)->listeners, [&](const Listener& listener) { return listener.event == event && listener.object; });
}

void SubjectManager::Add(int type, Engine::Object& listener, void* event)
{
    if (!Find(type)) subjects.push_back({type, {}, {}});
    Subject& subject = const_cast<Subject&>(*Find(type));
    if (Hears(type, event)) return;
    if (subject.free.empty())
    {
        subject.listeners.push_back({&listener, event});
        return;
    }
    subject.listeners[subject.free.back()] = {&listener, event};
    subject.free.pop_back();
}

void SubjectManager::Remove(int type, const void* event)
{
    Subject* subject = const_cast<Subject*>(Find(type));
    if (!subject) return;
    auto listener = std::ranges::find(subject->listeners, event, &Listener::event);
    if (listener == subject->listeners.end()) return;
    *listener = {};
    subject->free.push_back(size_t(listener - subject->listeners.begin()));
}

}
