/*
 * Delivers events to the objects that implement their interfaces. Subscribing looks up which
 * interfaces the listener's class has and adds one entry for each to that interface's Subject;
 * Send and GetSubject then step through the entries with a Walk. Entries are emptied and reused
 * but never erased, so that a Walk under way keeps valid positions.
 */
#include "foundation/utility/SubjectManager.h"

#include <typeindex>

namespace Q7NModule::Vessimer
{

namespace
{

/// An event interface of a class, and where it lies in the objects.
struct Heard
{
    int type;
    std::ptrdiff_t offset;
};

// Start of the most derived object. Offsets from here are the same for all objects of one dynamic
// class, which is why they can be kept by typeid.
char* WholeOf(Engine::Object& listener) { return static_cast<char*>(dynamic_cast<void*>(&listener)); }

/// The casts are made once for each class: a level has dozens of listeners.
template <class Cast> const std::vector<Heard>& HeardBy(Engine::Object& listener, const std::vector<Cast>& casts)
{
    struct Class
    {
        size_t tried = 0;
        std::vector<Heard> heard;
    };
    [[clang::no_destroy]] static std::unordered_map<std::type_index, Class> classes;
    Class& found = classes[typeid(listener)];
    // Goes on where the last call for this class stopped, so casts registered since then are tried
    // too. A class with the first and third of three interfaces gets the types 0 and 2.
    for (; found.tried < casts.size(); ++found.tried)
        if (void* event = casts[found.tried](listener))
            found.heard.push_back({int(found.tried), static_cast<char*>(event) - WholeOf(listener)});
    return found.heard;
}

}

void SubjectManager::SubscribeSubjects(Engine::Object& listener)
{
    for (const auto& [type, offset] : HeardBy(listener, Types())) Add(type, listener, WholeOf(listener) + offset);
}

void SubjectManager::UnsubscribeSubjects(Engine::Object& listener)
{
    for (const auto& [type, offset] : HeardBy(listener, Types())) Remove(type, WholeOf(listener) + offset);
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
    heard |= BitOf(type);
    auto& listeners = subject->listeners;
    for (size_t i = 0; i < listeners.size(); ++i)
    {
        // Places of listeners that are gone are freed before addresses are compared; otherwise a
        // new object at an old address would pass for one already subscribed.
        if (!listeners[i].event) continue;
        if (!listeners[i].object)
        {
            listeners[i] = {};
            subject->free.push_back(i);
        }
        else if (listeners[i].event == event) return;
    }
    // The rising number hides the newcomer from walks already begun, even when he takes a free
    // place within their range.
    const Listener added{&listener, event, ++subject->lastNumber};
    if (subject->free.empty())
    {
        listeners.push_back(added);
        return;
    }
    listeners[subject->free.back()] = added;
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
    // Without a subject the end stays 0, and Next returns null at once.
    if (!subject.Get()) return;
    end = subject->listeners.size();
    lastNumber = subject->lastNumber;
}

void* SubjectManager::Walk::Next()
{
    // If the walk began at number 5, a listener added during a call has number 6 and is passed
    // over.
    for (; place < end; ++place)
        if (const Listener& listener = subject->listeners[place]; listener.object && listener.number <= lastNumber)
        {
            current = Engine::Ref<Engine::Object>(listener.object.IfAlive());
            return subject->listeners[place++].event;
        }
    return nullptr;
}

}
