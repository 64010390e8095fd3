// How an authored number changes an existing value.
#pragma once
#include "engine/base/describe.h"

ENUM(ValueCalculationMode, Flag, Add, Multiply, Override)   // a flag has no number: it is set or not

inline float Calculate(ValueCalculationMode mode, float baseValue, float param) {
    switch (mode) {
        case ValueCalculationMode::Flag: break;
        case ValueCalculationMode::Add: return baseValue + param;
        case ValueCalculationMode::Multiply: return baseValue * param;
        case ValueCalculationMode::Override: return param;
    }
    return baseValue;
}
inline int Calculate(ValueCalculationMode mode, int baseValue, float param) {
    return mode == ValueCalculationMode::Flag ? baseValue : RoundHalfEven(Calculate(mode, float(baseValue), param));
}

// What a reward of that mode adds to a value.
inline int GetRewardAmount(ValueCalculationMode mode, int baseValue, float param) {
    switch (mode) {
        case ValueCalculationMode::Flag: break;
        case ValueCalculationMode::Add: case ValueCalculationMode::Override: return RoundHalfEven(param);
        case ValueCalculationMode::Multiply: return RoundHalfEven((param - 1) * float(baseValue));
    }
    return 0;
}
