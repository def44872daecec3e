Template "RedPointItem" {rect = {w = 48, h = 48}, Image {sprite = ui "dot", color = paint "red", raycastTarget = false}}
