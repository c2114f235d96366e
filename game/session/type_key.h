#pragma once

// Tells types apart, also those of one name that two files keep to themselves: each has a byte of its own.
using TypeKey = const void*;

template <class T>
inline char typeByte = 0;

template <class T>
constexpr TypeKey typeKey() {
    return &typeByte<T>;
}
