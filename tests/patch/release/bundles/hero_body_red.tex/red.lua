Picture "red" {size = {16, 16}, back = "#f2545b"}
