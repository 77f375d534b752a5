#pragma once

#include <algorithm>
#include <functional>
#include <string>
#include <vector>

namespace Vorteq
{

/// Those whom the platform's start calls one by one, within its budget for a frame, and names in its log.
template <class Signature> class NamedSubscribers
{
public:
    struct Subscriber
    {
        std::string name; // "Vorteq.AdManager.OnChangeConsentAgree"
        std::function<Signature> call;
    };

    /// Who is added twice is called twice.
    void Add(std::string name, std::function<Signature> call) { subscribers.push_back({std::move(name), std::move(call)}); }
    /// The first of that name.
    void Remove(std::string_view name)
    {
        if (const auto found = std::ranges::find(subscribers, name, &Subscriber::name); found != subscribers.end())
            subscribers.erase(found);
    }

    /// A copy, so that subscribers may come and go while it is walked.
    std::vector<Subscriber> Present() const { return subscribers; }

private:
    std::vector<Subscriber> subscribers;
};

}
