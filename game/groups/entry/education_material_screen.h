#pragma once

#include "engine/objects/component.h"

// A plan for a first lesson, over the teacher's groups.
class EducationMaterialScreen : public SingletonComponent<EducationMaterialScreen> {
public:
    Asset<Template> page;  // made when it is first shown

    void Show();
    void Hide();
    void OnButtonBack() { Hide(); }

private:
    Ref<Object> m_Container;
};
