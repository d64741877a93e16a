#pragma once

// FOR_EACH(macro, a, b, c) is macro(a) macro(b) macro(c). It takes two entries with each of its 340 scans.
#define FOR_EACH(macro, ...) __VA_OPT__(FOR_EACH_SCAN(FOR_EACH_ODD(macro, __VA_ARGS__)))
#define FOR_EACH_ODD(macro, first, ...) macro(first) __VA_OPT__(FOR_EACH_EVEN(macro, __VA_ARGS__))
#define FOR_EACH_EVEN(macro, first, ...) macro(first) __VA_OPT__(FOR_EACH_AGAIN FOR_EACH_BRACKETS(macro, __VA_ARGS__))
#define FOR_EACH_AGAIN() FOR_EACH_ODD
#define FOR_EACH_BRACKETS ()
#define FOR_EACH_SCAN(...) FOR_EACH_SCAN4(FOR_EACH_SCAN4(FOR_EACH_SCAN4(FOR_EACH_SCAN4(__VA_ARGS__))))
#define FOR_EACH_SCAN4(...) FOR_EACH_SCAN3(FOR_EACH_SCAN3(FOR_EACH_SCAN3(FOR_EACH_SCAN3(__VA_ARGS__))))
#define FOR_EACH_SCAN3(...) FOR_EACH_SCAN2(FOR_EACH_SCAN2(FOR_EACH_SCAN2(FOR_EACH_SCAN2(__VA_ARGS__))))
#define FOR_EACH_SCAN2(...) FOR_EACH_SCAN1(FOR_EACH_SCAN1(FOR_EACH_SCAN1(FOR_EACH_SCAN1(__VA_ARGS__))))
#define FOR_EACH_SCAN1(...) __VA_ARGS__
