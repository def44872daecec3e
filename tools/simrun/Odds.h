// How hard races are for people.
#pragma once

// Races one through the career and on every course, so many times each, and prints how he came off.
void PrintOdds(int races);
