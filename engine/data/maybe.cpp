#include "engine/data/maybe.h"

#include <boost/core/demangle.hpp>
#include <stdexcept>

void ThrowNone(const std::type_info& wanted) {
    std::string name = boost::core::demangle(wanted.name());
    name.pop_back();  // the star: a pointer's type is known even where its class is only declared
    throw std::logic_error("there is no " + name);
}
