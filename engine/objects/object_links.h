/*
 * Ties of an object to its leader, followers and scene, made by Of on first use.
 */
#pragma once

#include "engine/objects/object.h"

struct Object::Links {
    Object* leader = nullptr;
    std::vector<Object*> followers;
    Scene* scene = nullptr;  // of a scene's root

    static Links& Of(Object& object) { return *(object.m_Links ? object.m_Links : object.m_Links = std::make_unique<Links>()); }
};
