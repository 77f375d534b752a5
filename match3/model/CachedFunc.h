#pragma once

#include "match3/model/Common.h"

namespace Gildrake
{

/// A value that is worked out when it is first asked for, and again after the cache was cleared.
template <class Result>
class CachedFunc
{
public:
    explicit CachedFunc(std::function<Result()> func) : func(std::move(func)) {}

    const Result& Get() { if (!cachedResult) cachedResult = func(); return *cachedResult; }
    void ClearCache() { cachedResult.reset(); }

private:
    std::function<Result()> func;
    std::optional<Result> cachedResult;
};

}
