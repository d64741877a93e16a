/*
 * Makes copies of templates and objects, and puts copies back to the state of their original. A
 * template is built once into m_Original and then copied part by part; one that refers to the
 * scene is built again from its document instead, so that its references find the scene at hand.
 * Copying and resetting pair each original part with its copy by a link in the original's slot,
 * which relinking the fields relies on. The slot table is shared, so a pairing has to be ended
 * before the next use of the same original.
 */
#include "engine/data/content.h"
#include "engine/objects/fault_guard.h"
#include "engine/objects/hooks.h"
#include "engine/objects/lifecycle.h"
#include "engine/objects/scene.h"
#include "engine/objects/scene_builder.h"

// Pairs each object and component with its copy, carries the fields over, and turns references towards the copies.
class TemplateCopier {
public:
    static Object& Copy(const Object& original, const CopyPlace& place) {
        Object& parent = ParentFor(place);
        Object& copy = *new Object(original.m_Name);
        CopyTree(copy, original);
        // Only after the whole tree is copied, since a field may refer to a part that comes later
        // in it. The pairing ends before Wake, so code that runs on waking can copy the same
        // original again.
        Relink(copy);
        PairTree(original, 0);
        return Wake(copy, parent, place);
    }

    static Object& Copy(const Template& source, const CopyPlace& place) {
        // Has to come before the test below: building the original is what sets m_RefersToScene.
        const Object& original = source.Original();
        if (!source.m_RefersToScene) return Copy(original, place);
        Object& parent = ParentFor(place);
        Object& copy = *new Object("");
        // The scene is taken from the parent, as the copy itself isn't attached to anything until
        // Wake.
        SceneBuilder::BuildTemplate(copy, source, SceneRootOf(parent));
        return Wake(copy, parent, place);
    }

    static void BuildOriginal(const Template& source) {
        // The empty name lets PlaceTemplate take the one in the file. Without a scene root,
        // references that begin with "/" stay none and mark the template as referring to the
        // scene.
        source.m_Original.reset(new Object(""));
        SceneBuilder::BuildTemplate(*source.m_Original, source, nullptr);
    }

    static void Reset(Object& copy, const Object& original) {
        const Matches matches = PutBack(copy, original);
        // PutBack doesn't set the position of the copy's root, so this is where it stands now; a
        // shift made by the OnReset calls is undone below.
        const Vector3 position = copy.m_LocalPosition;
        for (const auto& [component, from] : matches.components) {
            // Asked before each call, because the OnReset of an earlier component may have
            // destroyed this one.
            if (!component->IsDestroyed()) FaultGuard::Run(component, [&] { component->OnReset(); });
        }
        if (copy.m_LocalPosition != position) copy.SetLocalPosition(position);  // a rectangle went with its anchor
        // The flags take effect last, so that OnReset has the last word on them, as a toggle has on its checkmark.
        for (const auto& [object, from] : matches.objects) Lifecycle::Refresh(*object);
        for (const auto& [component, from] : matches.components) Lifecycle::Refresh(*component);
        // Comes after both rounds of Refresh, so the hooks find the flags of the whole tree in
        // effect.
        for (const auto& [object, from] : matches.objects) Hooks::ChildrenChanged(*object);
    }

    static void Reset(Object& copy, const Template& source) {
        const Object& original = source.Original();
        if (!source.m_RefersToScene) return Reset(copy, original);
        // A passing original that is never woken. It can go at the end of this method because
        // PutBack turns the references to its parts towards the copy.
        Object inScene("");
        SceneBuilder::BuildTemplate(inScene, source, SceneRootOf(copy));
        Reset(copy, inScene);
    }

private:
    struct Matches {
        std::vector<std::pair<Object*, const Object*>> objects;
        std::vector<std::pair<Component*, Component*>> components;
    };

    // Calls no hook.
    static Matches PutBack(Object& copy, const Object& original) {
        const Object lost("");  // references to parts that the copy has lost end with it, and don't lead into the original
        // All parts are linked to `lost` first, and Match then overwrites the link of those that
        // have a counterpart. If the copy has lost its "Icon", a field that pointed to the
        // original's "Icon" is left with `lost`, which ends with this method.
        PairTree(original, lost.m_Id.slot);
        Matches matches;
        Match(copy, original, matches);
        for (const auto& [component, from] : matches.components) {
            component->m_On = from->m_On;
            // With true, event fields keep what the copy holds now; copying and relinking must
            // both leave them out.
            CopyFields(*component, *from, true);
            RelinkFields(*component, true);
        }
        // Must happen before `lost` goes out of scope, or the links would name a slot whose object
        // is gone.
        PairTree(original, 0);
        for (const auto& [object, from] : matches.objects) {
            object->m_Tag = from->m_Tag;
            object->m_Layer = from->m_Layer;
            object->SetLocalRotation(from->m_LocalRotation);
            object->SetLocalScale(from->m_LocalScale);
            // The root keeps its position and active flag, which belong to the place where the
            // copy is used; the parts below it get both back from the original.
            if (object == &copy) continue;
            object->SetLocalPosition(from->m_LocalPosition);
            // Written straight into the field; it takes effect with the Refresh in Reset, after
            // the OnReset calls.
            object->m_Active = from->m_Active;
        }
        return matches;
    }

    static Object* SceneRootOf(const Object& object) { return object.OwnScene() ? object.OwnScene()->m_Root : nullptr; }

    static Object& ParentFor(const CopyPlace& place) {
        // A destroyed parent is replaced by the root for new objects, so that the copy can still
        // be attached; Wake then destroys it.
        return place.parent && !place.parent->IsDestroyed() ? *place.parent : Scene::RootForNewObjects();
    }

    static Object& Wake(Object& copy, Object& parent, const CopyPlace& place) {
        copy.m_Parent = &parent;
        parent.m_Children.push_back(&copy);
        copy.Moved();
        if (place.position) {
            Hooks::ParentChanged(copy);  // a rectangle goes to its anchor first
            copy.SetPosition(*place.position);
        }
        if (place.rotation) copy.SetRotation(*place.rotation);
        // The caller still gets a reference to a real object, though one that is already
        // destroyed.
        if (place.parent && place.parent->IsDestroyed()) copy.Destroy();
        // Comes after the position and rotation, so that components wake in their final place.
        Lifecycle::Refresh(copy);
        Hooks::ChildrenChanged(parent);
        return copy;
    }

    // References are copied as they are and still lead into the original afterwards; the links
    // written here let Relink turn them.
    static void CopyTree(Object& copy, const Object& original) {
        Pair(original, copy.m_Id.slot);
        if (!original.m_Tag.empty()) copy.m_Tag = original.m_Tag;
        copy.m_Layer = original.m_Layer;
        copy.m_Active = original.m_Active;
        copy.m_StartsFirst = original.m_StartsFirst;
        copy.m_LocalPosition = original.m_LocalPosition;
        copy.m_LocalRotation = original.m_LocalRotation;
        copy.m_LocalScale = original.m_LocalScale;
        for (Component* from : original.m_Components) {
            Component& component = copy.Attach(from->Class());
            Pair(*from, component.m_Id.slot);
            component.m_On = from->m_On;
            CopyFields(component, *from, false);
        }
        for (const Object* child : original.m_Children) CopyTree(copy.AppendChild(child->m_Name), *child);
    }

    // Children by name and components by class, each in their order.
    static void Match(Object& copy, const Object& original, Matches& matches) {
        Pair(original, copy.m_Id.slot);
        matches.objects.emplace_back(&copy, &original);
        // A list of its own, from which each match is struck out, so that two components of one
        // class pair with two different ones.
        std::vector<Component*> components = copy.m_Components;
        for (Component* from : original.m_Components) {
            const auto found = std::ranges::find(components, from->m_Class, &Component::m_Class);
            // A part that the copy has lost isn't made again, and parts that it has gained are
            // left alone.
            if (found == components.end()) continue;
            Pair(*from, (*found)->m_Id.slot);
            matches.components.emplace_back(*found, from);
            components.erase(found);
        }
        // If the original has two children called "Row" and the copy three, the first two are
        // paired in order and the third isn't touched.
        std::vector<Object*> children = copy.m_Children;
        for (const Object* from : original.m_Children) {
            const auto found = std::ranges::find(children, from->m_Name, &Object::m_Name);
            if (found == children.end()) continue;
            Match(**found, *from, matches);
            children.erase(found);
        }
    }

    static void CopyFields(Component& component, Component& from, bool keepEvents) {
        // Each class lists only its own fields, so the walk goes up through the bases. Both
        // components must be of the same class, as the fields of the first are used on both;
        // CopyTree and Match see to that.
        for (const ComponentClass* type = &component.Class(); type; type = type->Base()) {
            // Worked out again for each class, because a field is found from the start of the
            // class that lists it.
            void *target = type->whole(&component), *source = type->whole(&from);
            for (const Field& field : type->fields) {
                if (!keepEvents || !field.type->isEvent) field.type->assign(field.In(target), field.In(source));
            }
        }
    }

    // Has to follow CopyFields with the same keepEvents: with false during a reset, it would also
    // touch the events that the copy has kept.
    static void RelinkFields(Component& component, bool keepEvents) {
        for (const ComponentClass* type = &component.Class(); type; type = type->Base()) {
            void* target = type->whole(&component);
            for (const Field& field : type->fields) {
                if (!keepEvents || !field.type->isEvent) field.type->relink(field.In(target));
            }
        }
    }

    static void Relink(Object& copy) {
        for (Component* component : copy.m_Components) RelinkFields(*component, false);
        for (Object* child : copy.m_Children) Relink(*child);
    }

    static void Pair(const Referent& original, uint32_t slotOfCopy) {
        // Writes into the original's slot, not into the object, which is why a const original can
        // be paired. A slot has one link, so a later pairing replaces the earlier one.
        if (!original.IsDestroyed()) Referent::s_Slots[original.m_Id.slot].link = slotOfCopy;
    }

    // The slot 0 ends the pairing.
    static void PairTree(const Object& original, uint32_t slot) {
        Pair(original, slot);
        for (const Component* component : original.m_Components) Pair(*component, slot);
        for (const Object* child : original.m_Children) PairTree(*child, slot);
    }
};

// Null where the file can't be read or its document has no root. The objects aren't built yet;
// Original does that when it is first asked for.
std::shared_ptr<Template> Template::Load(std::string_view name) {
    auto loaded = std::make_shared<Template>();
    loaded->m_Name = name;
    loaded->m_File = Join("templates/", name, ".json");
    const auto text = Content::Read(loaded->m_File);
    if (!text) return nullptr;
    loaded->m_Document = Content::ParseJson(*text, loaded->m_File);
    return loaded->m_Document.Root() ? loaded : nullptr;
}

const Object& Template::Original() const {
    // Built on the first request and kept with the template, so later copies skip the document
    // unless it refers to the scene.
    if (!m_Original) TemplateCopier::BuildOriginal(*this);
    return *m_Original;
}

Object& Instantiate(const Object& original, const CopyPlace& place) { return TemplateCopier::Copy(original, place); }

Object& Instantiate(const Template& original, const CopyPlace& place) { return TemplateCopier::Copy(original, place); }

Object* Instantiate(std::string_view templateName, const CopyPlace& place) {
    const auto original = Asset<Template>::Load(templateName);
    // Null means that the template couldn't be loaded, and nothing was made.
    return original ? &Instantiate(*original, place) : nullptr;
}

void ResetFromTemplate(Object& copy, const Object& original) { TemplateCopier::Reset(copy, original); }

void ResetFromTemplate(Object& copy, const Template& original) { TemplateCopier::Reset(copy, original); }
