#pragma once

#include <string>
#include <vector>

struct GroupStudent {
    std::string id, name;
};

// The group whose pages show. Its tasks are asked of the manager each time, since a reload replaces the records.
struct OpenGroup {
    std::string id, name;
    std::vector<GroupStudent> students;  // the members whose statistics are loaded, by name
};
