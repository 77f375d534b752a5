#pragma once

#include "engine/core/Guard.h"
#include "engine/core/Object.h"

namespace Q7NModule::Vessimer
{

/// Base of every event interface. A listener is an object that implements one or more of them.
class ISubjectEvent
{
protected:
    ~ISubjectEvent() = default;
};

/// The listeners of one owner's events. Whoever subscribes hears every event interface that he implements, until he
/// unsubscribes or is gone. Listeners may come and go while an event is on its way, and one that fails costs nobody else theirs.
class SubjectManager
{
public:
    SubjectManager() = default;
    SubjectManager(const SubjectManager&) = delete;
    SubjectManager& operator=(const SubjectManager&) = delete;

    void SubscribeSubjects(Engine::Object& listener);
    void UnsubscribeSubjects(Engine::Object& listener);

    /// For one event interface only.
    template <std::derived_from<ISubjectEvent> T> void SubscribeSubjectSpecific(T& listener)
    {
        Add(EventType<T>::number, *const_cast<Engine::Object*>(Engine::ObjectOf(&listener)), &listener);
    }
    template <std::derived_from<ISubjectEvent> T> void UnsubscribeSubjectSpecific(T& listener) { Remove(EventType<T>::number, &listener); }

    /// Those who listen to T now, in the order in which they came; a place that came free is taken by the next who comes.
    template <std::derived_from<ISubjectEvent> T> std::vector<T*> GetSubject() const
    {
        std::vector<T*> listeners;
        if (const Subject* subject = Find(EventType<T>::number))
            for (const Listener& listener : subject->listeners)
                if (listener.object) listeners.push_back(static_cast<T*>(listener.event));
        return listeners;
    }

    /// Calls the event on everybody who listens to it.
    template <std::derived_from<ISubjectEvent> T, class... Parameters, class... Arguments>
    void Send(void (T::*event)(Parameters...), Arguments&&... arguments)
    {
        const Subject* subject = Find(EventType<T>::number);
        if (!subject) return;
        for (const Listener& listener : std::vector(subject->listeners))
            if (listener.object && Hears(EventType<T>::number, listener.event))
                Engine::Guard([&] { (static_cast<T*>(listener.event)->*event)(arguments...); });
    }

    /// Subscribes, for what other's listeners hear there, their counterparts here. The counterpart of a listener may be null.
    template <class Counterpart> void SubscribeCounterparts(const SubjectManager& other, Counterpart&& counterpartOf)
    {
        for (const Subject& subject : other.subjects)
            for (const Listener& listener : subject.listeners)
                if (Engine::Object* object = listener.object ? counterpartOf(*listener.object.Get()) : nullptr)
                    Add(subject.type, *object, Types()[size_t(subject.type)](*object));
    }

private:
    using Cast = void* (*)(Engine::Object&);

    /// Every event interface that anybody sends is known before main, with the cast that finds it in a listener.
    static std::vector<Cast>& Types()
    {
        static std::vector<Cast> types;
        return types;
    }
    template <class T> struct EventType
    {
        static inline const int number = []
        {
            Types().push_back([](Engine::Object& listener) -> void* { return dynamic_cast<T*>(&listener); });
            return int(Types().size()) - 1;
        }();
    };

    struct Listener
    {
        Engine::Weak<Engine::Object> object;
        void* event = nullptr;                           // the listener as the event interface
    };
    struct Subject
    {
        int type;
        std::vector<Listener> listeners;
        std::vector<size_t> free;                        // the last one is taken next
    };

    const Subject* Find(int type) const;
    bool Hears(int type, const void* event) const;
    void Add(int type, Engine::Object& listener, void* event);
    void Remove(int type, const void* event);

    std::vector<Subject> subjects;
};

}
