#pragma once

#include "core/containers/reference_count.h"
#include "core/scheduling/scheduler.h"
#include "host/pools/component_pool.h"
#include "ui/element_collections.h"
#include "ui/widget_binder.h"

namespace TorqStage::UI {

// Rows and other objects that list binders copy from templates. All lists of the process share one pool for each
// template, for as long as any of them uses it.
class ListBinderResourceManager final : public Object {
public:
    using Instance = engine::Link<engine::SceneObject>;
    using Template = Ref<engine::SceneObject>;

    static const Ref<ListBinderResourceManager>& instance();

    void register_(const Template& subUITemplate, engine::Link<engine::Component> binder);
    void unregister(const Template& subUITemplate, engine::Link<engine::Component> binder);
    Instance getInstance(const Template& subUITemplate) { return objectPools_.at(subUITemplate)->pop(); }
    void returnInstance(const Template& subUITemplate, const Instance& object) {
        objectPools_.at(subUITemplate)->push(object);
    }
    void flush(const Template& subUITemplate) { objectPools_.at(subUITemplate)->flush(); }
    // Makes objects until `size` have been made in all.
    void preloadInstance(const Template& subUITemplate, int size) { objectPools_.at(subUITemplate)->preload(size); }

private:
    ReferenceCount<engine::Link<engine::Component>, Template> refCount_;
    OrderedMap<Template, Ref<BasicSceneObjectPool>> objectPools_;
};

// The part that the binders of pooled rows share: they hold back while they are hidden, and give their rows away then
// unless the template says otherwise.
template <class Row>
class PooledListBinder : public WidgetBinder {
protected:
    using Rows = Ref<Seq<Row>>;
    using Shown = std::pair<ListBinderResourceManager::Template, engine::Link<TorqScope>>;

    void monitorProperties() override;
    void onEnabled() override;
    void onDisabled() override;
    void onDestroyed() override;

    virtual void onSeqChanged(const Rows& seq) = 0;
    virtual void initializeSeq() = 0;
    virtual void handleAdded(int index, const Row& row) = 0;
    virtual void handleUpdate(int index, const Row& row, const Row& old) = 0;
    virtual void handleRemove(int index, const Row& old);
    virtual void destroyGO(const Shown& shown);

    void useTemplate(const ListBinderResourceManager::Template& subUITemplate);
    // Takes a row's object out of the pool, below this one and in its own place, and enters it at `index`.
    engine::Link<TorqScope> createNewSubUI(int index, const ListBinderResourceManager::Template& subUITemplate);
    void showOrWait(const Rows& seq);
    void follow();  // the sequence's changes
    void clearUntilRemaining(int count);
    void clear() { clearUntilRemaining(0); }

    std::vector<Shown> subUIscope_;  // one for each row
    int startingIndex_ = 0;          // rows come after so many children
    Rows contentSeq_;

private:
    bool releaseOnDisable_ = true;
    std::vector<ListBinderResourceManager::Template> used_;
    Ref<Registration> registration_;
    bool pendingInit_ = false;  // the rows are made when the binder is next shown
    TaskCancelAction cancelRelease_;

    BOOST_DESCRIBE_CLASS(PooledListBinder, (WidgetBinder), (), (), (releaseOnDisable_))
};

extern template class PooledListBinder<Ref<PropertySource>>;
extern template class PooledListBinder<Pair<std::string, Ref<PropertySource>>>;

// A row below this object for every model of "list", all copies of one template.
class WidgetListBinder : public PooledListBinder<Ref<PropertySource>> {
protected:
    void onCreated() override;
    void onSeqChanged(const Rows& seq) override;
    void initializeSeq() override;
    void handleAdded(int index, const Ref<PropertySource>& row) override;
    void handleUpdate(int index, const Ref<PropertySource>& row, const Ref<PropertySource>& old) override;

private:
    ListBinderResourceManager::Template subUITemplate_;
    BOOST_DESCRIBE_CLASS(WidgetListBinder, (PooledListBinder<Ref<PropertySource>>), (), (), (subUITemplate_))
};

// Rows of several looks: each names its template.
class WidgetKeyedListBinder final : public PooledListBinder<Pair<std::string, Ref<PropertySource>>> {
    using Row = Pair<std::string, Ref<PropertySource>>;

    void onCreated() override;
    void onSeqChanged(const Rows& seq) override;
    void initializeSeq() override;
    void handleAdded(int index, const Row& row) override;
    void handleUpdate(int index, const Row& row, const Row& old) override;

    std::vector<ListBinderResourceManager::Template> subUITemplates_;
    bool startInFront_ = false;
    std::unordered_map<std::string, ListBinderResourceManager::Template> subUITemplateDic_;
    BOOST_DESCRIBE_CLASS(WidgetKeyedListBinder, (PooledListBinder<Row>), (), (), (subUITemplates_, startInFront_))
};

// Shows rows in the children that the template has, as many as there are.
class WidgetStaticListBinder final : public WidgetBinder {
    void onCreated() override;
    void onDestroyed() override;
    void monitorProperties() override;
    void onSeqChanged(const Ref<RowList>& seq);
    // Shows the rows from `index` on and hides the children that are left.
    void refresh(int index);
    void clear();

    std::vector<engine::Link<TorqScope>> subUIscope_;
    Ref<Registration> registration_;
    Ref<RowList> contentSeq_;
    BOOST_DESCRIBE_CLASS(WidgetStaticListBinder, (WidgetBinder), (), (), ())
};

// Shows models in the children of their names.
class WidgetStaticKeyedListBinder final : public WidgetBinder {
    void onCreated() override;
    void onDestroyed() override;
    void monitorProperties() override;
    void onMapChanged(const Ref<RowMap>& map);
    void show(const std::string& key, const Ref<PropertySource>& row);
    void clear();

    std::unordered_map<std::string, engine::Link<TorqScope>> subUIscopeDictionary_;
    Ref<Registration> registration_;
    Ref<RowMap> contentMap_;
    BOOST_DESCRIBE_CLASS(WidgetStaticKeyedListBinder, (WidgetBinder), (), (), ())
};

}  // namespace TorqStage::UI
