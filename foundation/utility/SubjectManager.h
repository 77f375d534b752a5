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

template <class T> concept EventInterface = std::is_base_of_v<ISubjectEvent, T> && !std::same_as<ISubjectEvent, T>;

/// The listeners of one owner's events. Whoever subscribes hears every event interface that he implements, until he
/// unsubscribes or is gone. Listeners may come and go while an event is on its way: who comes then is called next time.
class SubjectManager
{
public:
    SubjectManager() = default;
    SubjectManager(const SubjectManager&) {} // a copy has no listeners yet
    SubjectManager& operator=(const SubjectManager&) { return *this; }

    void SubscribeSubjects(Engine::Object& listener);
    void UnsubscribeSubjects(Engine::Object& listener);

    /// For one event interface only.
    template <EventInterface T> void SubscribeSubjectSpecific(T& listener) { Add(EventType<T>::number, ObjectOf(listener), &listener); }
    template <EventInterface T> void UnsubscribeSubjectSpecific(T& listener) { Remove(EventType<T>::number, &listener); }

    /// Calls the event on everybody who listens to it; one who fails does not cost the others their call.
    template <EventInterface T, class... Parameters, class... Arguments>
    void Send(void (T::*event)(Parameters...), Arguments&&... arguments)
    {
        if (!(heard & BitOf(EventType<T>::number))) return;
        for (Walk walk(*this, EventType<T>::number); T* listener = static_cast<T*>(walk.Next());)
            Engine::Guard([&] { (listener->*event)(arguments...); });
    }

    /// Those who listen to T now. They come in the order in which they were added, but a place that came free is taken by the next.
    template <EventInterface T> std::vector<T*> GetSubject() const
    {
        std::vector<T*> listeners;
        for (Walk walk(*this, EventType<T>::number); void* listener = walk.Next();) listeners.push_back(static_cast<T*>(listener));
        return listeners;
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
    template <class T> static Engine::Object& ObjectOf(T& listener)
    {
        return *Engine::Ptr(const_cast<Engine::Object*>(Engine::ObjectOf(&listener)));
    }

    struct Listener
    {
        Engine::Weak<Engine::Object> object;
        void* event = nullptr; // the listener as the event interface; null marks a free place
        int64_t number = 0; // the later he came, the higher
    };
    struct Subject final : Engine::Object
    {
        explicit Subject(int type) : type(type) {}
        int type;
        int64_t lastNumber = 0;
        std::vector<Listener> listeners;
        std::vector<size_t> free; // the last one is taken next
    };

    class Walk
    {
    public:
        Walk(const SubjectManager& manager, int type);
        void* Next();

    private:
        Engine::Ref<Subject> subject;
        Engine::Ref<Engine::Object> current; // lives until its call is over
        size_t place = 0, end = 0;
        int64_t lastNumber = 0; // when it began
    };

    Subject* Find(int type) const;
    void Add(int type, Engine::Object& listener, void* event);
    void Remove(int type, const void* event);

    static uint64_t BitOf(int type) { return uint64_t(1) << (type & 63); }

    std::vector<Engine::Ref<Subject>> subjects;
    uint64_t heard = 0; // a bit for each subject's type. Several types share one: it only tells what nobody listens to
};

/// A service with events of its own.
class Subscribable
{
public:
    /// Under all event interfaces of the listener.
    void AddEvent(Engine::Object& listener) { subject.SubscribeSubjects(listener); }
    void RemoveEvent(Engine::Object& listener) { subject.UnsubscribeSubjects(listener); }
    template <EventInterface T> std::vector<T*> Get() const { return subject.GetSubject<T>(); }
    SubjectManager& Subject() { return subject; }

private:
    SubjectManager subject;
};

/// Events that belong to nobody in particular.
struct GlobalEvents
{
    static void AddEvent(Engine::Object& listener) { Hub().SubscribeSubjects(listener); }
    static void RemoveEvent(Engine::Object& listener) { Hub().UnsubscribeSubjects(listener); }
    template <EventInterface T> static std::vector<T*> Get() { return Hub().GetSubject<T>(); }
    static SubjectManager& Hub()
    {
        static SubjectManager hub;
        return hub;
    }
};

}
