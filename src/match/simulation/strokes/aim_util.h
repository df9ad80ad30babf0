#pragma once

#include "engine/core/random.h"

// The normal distribution of aim errors. Approximations, the same on every machine.
namespace match::AimUtil {

// Returns a random radius, which is rarely above 2.48 times the standard deviation.
float GetErrorWithStdDev(float standardDeviation, core::SeededRandom& random);

float ERF(float x);
float CDF(float stdDeviation, float x);
// Returns an x whose CDF is within 0.01 of `cdfExpectedValue`, or the last x tried if the search runs out of
// steps.
float GetXForCDF(float stdDeviation, float cdfExpectedValue, int maxDepthBinarySearch);
float GetChance(float k, float validSpace, float cursorSpeed);

}  // namespace match::AimUtil
