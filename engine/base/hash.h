// Tells whether much data is the same as before. It is made for speed, so the result must not be stored.
#pragma once
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <type_traits>
#include <vector>

class Hash {
public:
    template <class T> void Add(const T& value) {
        static_assert(std::is_trivially_copyable_v<T>);   // nor may it have gaps between its fields, which can hold anything
        Add(&value, sizeof value);
    }
    template <class T> void Add(const std::vector<T>& values) {
        Add(values.size());
        Add(values.data(), values.size() * sizeof(T));
    }
    bool operator==(const Hash&) const = default;
private:
    void Add(const void* data, size_t size) {
        auto* from = static_cast<const char*>(data);
        for (; size >= sizeof(uint64_t); from += sizeof(uint64_t), size -= sizeof(uint64_t)) Mix(from, sizeof(uint64_t));
        if (size) Mix(from, size);
    }
    void Mix(const char* from, size_t size) {
        uint64_t word = 0;
        std::memcpy(&word, from, size);
        _value = (_value ^ word) * 0x9e3779b97f4a7c15;
        _value ^= _value >> 32;
    }
    uint64_t _value = 1;
};
