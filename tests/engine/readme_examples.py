#!/usr/bin/env python3
"""Turns the C++ examples of engine/README.md into a source file of the tests, so that one which doesn't compile is noticed.

An example is the body of a component's routine, unless it begins with a declaration of a type.
A section names the headers that its examples need in backticks.
"""
import re
import sys

readme, output = sys.argv[1:]
text = open(readme).read()
lines = [f'#include "{header}"' for header in sorted(set(re.findall(r"`(engine/[\w/]+\.h)`", text)))]
lines.append('#pragma GCC diagnostic ignored "-Wunused-variable"\n#pragma GCC diagnostic ignored "-Wunused-but-set-variable"')
lines.append('#pragma GCC diagnostic ignored "-Winfinite-recursion"')
for number, found in enumerate(re.finditer(r"```cpp\n(.*?)```", text, re.DOTALL)):
    line = text.count("\n", 0, found.start(1)) + 1
    code = f'#line {line} "engine/README.md"\n{found[1]}'
    if not re.match(r"(struct|class|enum) ", found[1]):
        code = f"struct Example{number} : Component {{ Routine Run() {{\n{code}co_return; }} }};"
    lines.append(code)
open(output, "w").write("\n".join(lines) + "\n")
