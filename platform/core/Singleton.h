#pragma once

/// A plain object of which the program keeps exactly one, from its first use to the end:
///     class ServerTime : public Singleton<ServerTime>
template <class T> class Singleton
{
public:
    /// When the constructor throws, the next call tries again.
    static T& Instance()
    {
        if (!instance) instance = new T;
        return *instance;
    }

private:
    static inline T* instance = nullptr;
};
