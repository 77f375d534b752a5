/*
 * Picks values at random in proportion to whole-number weights. Add stores the entries and keeps
 * accumulatedProbability equal to the sum of their weights, and Pick relies on that sum to turn
 * one random number into an entry. The random source is held by reference, so it has to outlive
 * the counter.
 */
#pragma once

#include "match3/play/GildrakeRandom.h"

#include <boost/container/small_vector.hpp>

namespace Gildrake
{

/// Draws values by their weights, from a level's own source.
template <class T> class ProbabilityCounter
{
public:
    explicit ProbabilityCounter(GildrakeRandom& random, std::initializer_list<std::pair<int, T>> list = {}) : random(random)
    {
        for (const auto& [probability, value] : list) Add(probability, value);
    }

    /// Nothing for a weight below 1.
    void Add(int probability, T value)
    {
        if (probability < 1) return;
        // Compares with the room that is left, since adding first could already overflow.
        if (probability > std::numeric_limits<int>::max() - accumulatedProbability) throw std::overflow_error("the weights are too large");
        accumulatedProbability += probability;
        infos.push_back({probability, std::move(value)});
    }

    bool IsValid() const { return !infos.empty(); }
    void Clear()
    {
        infos.clear();
        accumulatedProbability = 0;
    }

    /// One draw. The value stays.
    T Get() { return Pick()->value; }

    /// Draws them all, one after the other, and is empty afterwards.
    void GetAllProbabilities(std::vector<T>& result)
    {
        result.clear();
        while (IsValid())
        {
            auto picked = Pick();
            result.push_back(std::move(picked->value));
            // The weight is read before erase, which makes picked invalid. Drawing the 3 from
            // weights 2, 3 and 5 leaves a sum of 7.
            accumulatedProbability -= picked->probability;
            infos.erase(picked);
        }
    }

private:
    struct ProbabilityInfo
    {
        int probability;
        T value;
    };

    auto Pick()
    {
        // With weights 2, 3 and 5, a draw of 4 becomes 2 and then -1, which picks the second
        // entry. An empty counter has nothing to return, so callers check IsValid before Get.
        int left = random.Next(0, accumulatedProbability);
        for (auto info = infos.begin(); info != infos.end(); ++info)
            if ((left -= info->probability) < 0) return info;
        throw std::logic_error("ProbabilityInfo MUST EXIST");
    }

    GildrakeRandom& random;
    boost::container::small_vector<ProbabilityInfo, 8> infos;
    int accumulatedProbability = 0;
};

}
