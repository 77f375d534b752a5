#pragma once

namespace Gildrake
{

/// The seeded source of all randomness of a level. Two that were made from one seed and hear the same calls
/// in the same order give the same values, on every machine; a simulation goes on with a clone.
class GildrakeRandom
{
public:
    /// The subtractive generator behind it. Its sequence is part of the game: recorded plays depend on it.
    class Core
    {
    public:
        explicit Core(int seed);

        /// From 0 to 2147483646.
        int Draw()
        {
            if (++last == 56) last = 1;
            if (++partner == 56) partner = 1;
            int value = int(unsigned(table[last]) - unsigned(table[partner]));
            if (value == 2147483647) --value;
            if (value < 0) value += 2147483647;
            return table[last] = value;
        }

        /// From 0 inclusive to 1 exclusive.
        double Sample() { return Draw() * 4.656612875245797e-10; }

    private:
        int last = 0, partner = 21;
        std::array<int, 56> table{};
    };

    GildrakeRandom(int seed, bool recordRefCnt, bool recordStack) : GildrakeRandom(Core(seed), 0, recordRefCnt, recordStack) {}
    GildrakeRandom(const Core& random, int referenceCount, bool recordRefCnt, bool recordStack)
        : recordRefCnt(recordRefCnt), recordStack(recordStack), core(random), referenceCount(referenceCount)
    {}

    /// One that goes on as this one would, with traces of its own.
    GildrakeRandom DeepClone() const { return {core, referenceCount, recordRefCnt, recordStack}; }

    /// From a inclusive to b exclusive; a itself when they are equal.
    int Next(int a, int b);

    /// A raw draw, rounded to the nearest float: the key by which collections are shuffled.
    float Next()
    {
        Record();
        return float(core.Draw());
    }

    double NextDouble()
    {
        Record();
        return core.Sample();
    }

    const Core& Random() const { return core; }
    int ReferenceCount() const { return referenceCount; }
    const std::vector<std::string>& StackTraces() const { return stackTraces; }

    bool recordRefCnt, recordStack;

private:
    void Record()
    {
        if (recordRefCnt) ++referenceCount;
        if (recordStack) RecordStack();
    }
    void RecordStack();

    Core core;
    int referenceCount;
    std::vector<std::string> stackTraces;
};

}
