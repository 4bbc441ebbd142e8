#pragma once

#include <QGraphicsView>

class ModelScene;

/// The overview of the scene. The left button moves the graphical view to the place under it.
class SmallModelView final : public QGraphicsView
{
    Q_OBJECT

public:
    explicit SmallModelView(ModelScene *scene, QWidget *parent = nullptr);

    [[nodiscard]] QSize sizeHint() const override { return { 200, 180 }; }

protected:
    void mousePressEvent(QMouseEvent *event) override { moveRect(event); }
    void mouseDoubleClickEvent(QMouseEvent *event) override { moveRect(event); }
    void mouseMoveEvent(QMouseEvent *event) override { moveRect(event); }

private:
    void moveRect(const QMouseEvent *event);

    ModelScene *m_pScene;
};
