#pragma once

#include "nodes/uabrowsepath.h"
#include "tree/uainformationmodel.h"

#include <QHash>
#include <QMap>

/// Lets the user tick the optional parts of a type that an instance shall have.
///
/// The top items are the type or declaration and, above it, its supertypes or types. A node is
/// partially checked when the instance has it without all that could stand below it. Mandatory
/// nodes go with their parents. What is declared anew stands there only, and also has the parts of
/// what it overrides.
class UaInformationModelOptional final : public UaInformationModel
{
    Q_OBJECT

public:
    /// The paths of the optional nodes that are ticked at first start below the type or
    /// declaration.
    UaInformationModelOptional(ZuVideNode *typeOrDeclaration, const QList<UaBrowsePath> &checked,
                               QObject *parent = nullptr);

    /// The ticked optional nodes right below the top items, in the order of their BrowseNames.
    [[nodiscard]] QList<ZuVideNode *> selectedChildren() const;
    /// All ticked nodes, also the mandatory ones.
    [[nodiscard]] QMap<UaBrowsePath, QPointer<ZuVideNode>> allSelectedChildren() const;

    [[nodiscard]] QVariant data(const QModelIndex &index,
                                int role = Qt::DisplayRole) const override;
    bool setData(const QModelIndex &index, const QVariant &value, int role = Qt::EditRole) override;
    [[nodiscard]] Qt::ItemFlags flags(const QModelIndex &index) const override;

protected:
    [[nodiscard]] QList<ZuVideNode *> childNodes(const UaInformationModelNode &item) const override;

private:
    /// What declares the parts of the item, the nearest first: all holders for a top item, below it
    /// what these have at the item's path.
    [[nodiscard]] QList<ZuVideNode *> holdersFor(const UaInformationModelNode &item) const;
    void populateBelow(UaInformationModelNode &item);
    void checkPaths(const UaInformationModelNode &item, const UaBrowsePath &path,
                    const QList<UaBrowsePath> &checked);
    void setBranch(const UaInformationModelNode &item, Qt::CheckState state);
    void checkWithMandatory(const UaInformationModelNode &item);
    void checkParents(const UaInformationModelNode &item);
    void setState(const UaInformationModelNode &item, Qt::CheckState state);
    void collect(const UaInformationModelNode &item, const UaBrowsePath &path,
                 QMap<UaBrowsePath, QPointer<ZuVideNode>> &result) const;

    QList<ZuVideNode *> m_lstHolders; ///< of all parts, see Instantiator::partHolders()
    QHash<const UaInformationModelNode *, Qt::CheckState> m_mapStates;
};
