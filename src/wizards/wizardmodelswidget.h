#pragma once

#include "project/templatesetvariable.h"

#include <QScrollArea>

class QVBoxLayout;
class WizardWidgetModel;

/// Rows of models below a header, in columns that fit their texts.
class WizardModelsWidget final : public QScrollArea
{
    Q_OBJECT

public:
    explicit WizardModelsWidget(const QList<TemplateSetVariable> &variables,
                                QWidget *parent = nullptr);

    /// Takes a row that has its model already.
    void addModel(WizardWidgetModel *row);
    [[nodiscard]] const QList<WizardWidgetModel *> &models() const { return m_lstRows; }
    /// The user may remove the rows that are added below this title.
    void setFurtherModelsTitle();

    [[nodiscard]] bool isComplete() const;
    /// Brings a row into sight, ready for typing what it lacks.
    void showRow(WizardWidgetModel *row);
    /// The first one that lacks a value.
    void showIncompleteRow();

signals:
    /// The row is gone by then.
    void modelRemoved(const QString &filename);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;
    void contextMenuEvent(QContextMenuEvent *event) override;

private:
    void addHeading(const QString &text, const QString &whatsThis);
    void fitColumns(const WizardWidgetModel *row);
    void remove(WizardWidgetModel *row);

    QVBoxLayout *m_pRowLayout;
    QLayout *m_pHeader;
    QList<WizardWidgetModel *> m_lstRows;
    QList<WizardWidgetModel *> m_lstAdditionalRows;
    bool m_bFurther = false;
};
