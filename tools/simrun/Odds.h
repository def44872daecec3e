// How hard races are for people.
#pragma once

// Races one through the career, on every course and against a friend there, so many times each, and prints how he came
// off.
void PrintOdds(int races);
