#include "game/library/screen/common_list_category_item.h"

#include "engine/interface/image.h"
#include "engine/interface/text.h"

COMPONENT(CommonListCategoryItem, Component, textCategoryName, spriteBackground)

void CommonListCategoryItem::Init(const std::string& name) { textCategoryName->SetText(name); }

void CommonListCategoryItem::SetBackgroundColor(Color color) {
    if (spriteBackground) spriteBackground->color = color;
}
