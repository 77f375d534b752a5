#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Q7NModule::Utility
{

/// The same on every device: h = h * 33 + unit over the UTF-16 units of the text, from 5381.
uint64_t Hash(std::string_view str);

/// Every occurrence, from left to right.
std::string Replace(std::string text, std::string_view from, std::string_view to);

/// The text between the global prefix and postfix of log texts, which are cleared afterwards when that is asked for.
std::string WrapLog(std::string_view str, bool clearFixes = false);

/// Numbers and ranges of numbers, counted out one by one: a lone hyphen stands for two thousand million of them.
class Indices
{
public:
    struct Span
    {
        int first, last;
    };

    class Iterator
    {
    public:
        using value_type = int;
        using difference_type = std::ptrdiff_t;

        Iterator() = default;
        Iterator(const std::vector<Span>& spans, size_t span)
            : spans(&spans), span(span), index(span < spans.size() ? spans[span].first : 0)
        {}
        int operator*() const { return index; }
        Iterator& operator++()
        {
            if (index == (*spans)[span].last) *this = Iterator(*spans, span + 1);
            else ++index;
            return *this;
        }
        Iterator operator++(int)
        {
            const Iterator before = *this;
            ++*this;
            return before;
        }
        bool operator==(const Iterator& other) const { return span == other.span && index == other.index; }

    private:
        const std::vector<Span>* spans = nullptr;
        size_t span = 0;
        int index = 0;
    };

    explicit Indices(std::vector<Span> spans) : spans(std::move(spans)) {}
    Iterator begin() const { return {spans, 0}; }
    Iterator end() const { return {spans, spans.size()}; }

private:
    std::vector<Span> spans;
};

/// Reads "1-10,15,20-". The bounds stand in for the missing start or end of a range. Pieces that cannot be read are logged and left out.
Indices QueryToIndices(std::string_view query, int min = 0, int max = 2147483646);

}
