/*
 * Makes its page from the template on the first Show and afterwards only switches it on and off,
 * together with the canvas of its asset.
 */
#include "game/groups/entry/education_material_screen.h"

#include "engine/interface/button.h"
#include "game/ui/common_assets_manager.h"

COMPONENT(EducationMaterialScreen, Component, page, Show, OnButtonBack)

void EducationMaterialScreen::Show() {
    // Made only once, so the back button gets a single listener.
    if (!m_Container) {
        m_Container = &Instantiate(*page, {.parent = &Owner()});
        m_Container->Child("Back Button")->Get<Button>()->onClick.Add(this, [this] { OnButtonBack(); });
    }
    m_Container->SetActive(true);
    CommonAssetsManager::Instance()->EnableCanvas(ECommonAsset::EducationMaterialScreen, true);
}

void EducationMaterialScreen::Hide() {
    // Before the first Show there is no page to switch off.
    if (!m_Container) return;
    m_Container->SetActive(false);
    CommonAssetsManager::Instance()->EnableCanvas(ECommonAsset::EducationMaterialScreen, false);
}
